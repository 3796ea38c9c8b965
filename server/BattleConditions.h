#pragma once

#include "server/Campaigns.h"

// The special conditions of a battle, or of an arena event, that this team does not meet.
UnmetList UnmetBy(const Player& player, std::string_view id, const Json::Value& heroes);
// Throws a Refusal that names the unmet conditions.
void RequireConditions(const Player& player, std::string_view id, const Json::Value& heroes);
