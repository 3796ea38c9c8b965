#pragma once

#include "server/Campaigns.h"

// How often a battle may still be fought today. A chapter with a limit of its own counts all its battles
// together, and their own limits do not hold then; it may also make the player wait after each.
class Attempts {
 public:
  // Today's, of a battle or of a map set.
  struct Counts {
    int32_t fought = 0;
    int32_t bought = 0;  // refreshes or resets
    int64_t waitUntil = 0;
  };
  static Counts Of(const Player& player, std::string_view battleOrMapSet);
  static void Keep(const Player& player, std::string_view battleOrMapSet, const Counts& counts);

  // By the limit of the battle alone, and by that of its chapter; nothing where there is none.
  static std::optional<int64_t> LeftOfBattle(const Player& player, std::string_view battle);
  static std::optional<int64_t> LeftOfChapter(const Player& player, const Json::Value& chapter);

  // A Refusal, with "requirements" for the player, unless it can be fought so many times now.
  static void Require(const Player& player, const BattlePlace& place, int32_t times);
  static void Use(const Player& player, const BattlePlace& place, int32_t times);
};
