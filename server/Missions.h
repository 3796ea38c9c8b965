#pragma once

#include "server/Player.h"

// Offers missions, counts their goals and pays their rewards. A daily mission starts again at midnight, UTC;
// one with a cooldown starts again that many hours after its end. All others are offered once. Rewards wait
// until the player collects them.
//
// A goal names a deed (Player::Did) or a condition: "HeroOwned", "PlayerLevel".
struct Missions {
  static Json::Value Collect(Player& player, const std::string& id);  // the rewards
};
