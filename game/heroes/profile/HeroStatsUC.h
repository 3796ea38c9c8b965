#pragma once

#include "game/cellar/HeroStat.h"

class CharacterInstance;
class StatPrototype;

// The stats of a hero that players see, in the order in which they are shown.
class HeroStatsUC {
 public:
  using Stat = std::shared_ptr<const StatPrototype>;

  std::vector<Stat> GetStatPrototypes() const;
  // Critical damage is in percent. Whole numbers are rounded before any subtraction, to match what is shown.
  float GetBaseStatValue(const StatPrototype& stat, const CharacterInstance& hero) const;
  float GetGearStatValue(const StatPrototype& stat, const CharacterInstance& hero) const;
  float GetBaseStatValueForLevel(const StatPrototype& stat, const CharacterInstance& hero,
                                 int32_t level) const;
  static bool IsPercent(const StatPrototype& stat);
};
