#pragma once

#include "server/Controller.h"

// What a fight in the arena is worth, in trophies.
struct ArenaPoints {
  static constexpr int32_t forDefense = 10;

  // A victory, by the strength of both sides.
  static int32_t For(const Content& content, const Json::Value& attackers, const Json::Value& defenders);
  // Prototypes of the heroes who bring more on that day, of those who may enter.
  static std::vector<std::string> BonusHeroes(const Player& player, std::string_view event, int64_t day);
};
