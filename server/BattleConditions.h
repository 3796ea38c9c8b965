#pragma once

#include "server/Campaigns.h"

// Which of the special conditions of a battle, or of an arena's event, the team fails.
UnmetList UnmetBy(const Player& player, std::string_view id, const Json::Value& heroes);
// A Refusal that names them.
void RequireConditions(const Player& player, std::string_view id, const Json::Value& heroes);
