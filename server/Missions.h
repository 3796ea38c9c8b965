#pragma once

#include "server/Player.h"

// Offers missions, counts their goals and pays for them. A daily mission begins anew at midnight, UTC, one
// with a cooldown so many hours after its end; every other one is offered once. What has been earned waits
// until it is collected.
//
// A goal names a deed (Player::Did) or a state of affairs: "HeroOwned", "PlayerLevel".
struct Missions {
  static Json::Value Collect(Player& player, const std::string& id);  // the rewards
};
