#pragma once

#include "server/Controller.h"

// How many trophies a fight in the arena is worth.
struct ArenaPoints {
  static constexpr int32_t forDefense = 10;

  // For a victory, depending on the strength of both sides.
  static int32_t For(const Content& content, const Json::Value& attackers, const Json::Value& defenders);
  // Prototypes of the heroes who earn extra trophies on that day. Only heroes who may enter are chosen.
  static std::vector<std::string> BonusHeroes(const Player& player, std::string_view event, int64_t day);
};
