#pragma once

#include "server/Player.h"

// The special conditions of a battle, or of an arena's event: a Refusal that names those which the team
// fails.
void RequireConditions(const Player& player, std::string_view id, const Json::Value& heroes);

// The strongest heroes whom the player could send there.
Json::Value StrongestTeam(const Player& player, std::string_view id);
