#pragma once

#include "server/Campaigns.h"

// How often a battle can still be fought today. If its chapter has a limit, that counts all battles of the
// chapter together, and replaces their own limits. A chapter may also make the player wait after each battle.
class Attempts {
 public:
  // Today's counts for a battle or a map set.
  struct Counts {
    int32_t fought = 0;
    int32_t bought = 0;  // refreshes or resets
    int64_t waitUntil = 0;
  };
  static Counts Of(const Player& player, std::string_view battleOrMapSet);
  static void Keep(const Player& player, std::string_view battleOrMapSet, const Counts& counts);

  // What the limit of the battle leaves, and what that of its chapter leaves; nothing if there is no limit.
  static std::optional<int64_t> LeftOfBattle(const Player& player, std::string_view battle);
  static std::optional<int64_t> LeftOfChapter(const Player& player, const Json::Value& chapter);

  // A Refusal, with "requirements" for the player, unless the battle can be fought this many times now.
  static void Require(const Player& player, const BattlePlace& place, int32_t times);
  static void Use(const Player& player, const BattlePlace& place, int32_t times);
};
