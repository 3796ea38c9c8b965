#pragma once

#include "game/data/tables/IStaticData.h"

struct PlayerLevel {
  AtLeast<1> MaxHeroLevel;  // the highest level for the player's heroes
  AtLeast<1, int64_t> PvEEnergySoft;
  AtLeast<1, int64_t> PvEEnergyHard;
  AtLeast<1, int64_t> PvPEnergySoft;
  AtLeast<1, int64_t> PvPEnergyHard;
  AtLeast<0, int64_t> PlayerTotalXP;    // collected before this level
  AtLeast<0, int64_t> PlayerXPtoLevel;  // needed to pass it
  static void Describe(Type<PlayerLevel>& type);
};

struct HeroLevel {
  AtLeast<0, int64_t> HeroTotalXP;
  AtLeast<0, int64_t> HeroXPtoLevel;  // 0: there is no next level
  static void Describe(Type<HeroLevel>& type);
};

struct LevelCosts {
  std::vector<Listed<::PlayerLevel>> PlayerLevel;
  std::vector<Listed<::HeroLevel>> HeroLevel;
  static void Describe(Type<LevelCosts>& type);
};

// What levels cost and bring. They count from 1; null for other levels.
class HeroLevelCostData : public StaticTable<LevelCosts> {
 public:
  std::shared_ptr<const PlayerLevel> GetPlayerLevelData(int32_t level) const {
    return ShareAt(Rows().PlayerLevel, int64_t{level} - 1);
  }
  std::shared_ptr<const HeroLevel> GetHeroLevelData(int32_t level) const {
    return ShareAt(Rows().HeroLevel, int64_t{level} - 1);
  }
  const std::vector<Listed<PlayerLevel>>& PlayerLevels() const { return Rows().PlayerLevel; }
  const std::vector<Listed<HeroLevel>>& HeroLevels() const { return Rows().HeroLevel; }

  static constexpr int32_t PlayerMinLivel = 1;
  static constexpr int32_t HeroMinLevel = 1;
  int32_t PlayerMaxLevel() const { return std::ssize(Rows().PlayerLevel); }
  int32_t HeroMaxLevel() const { return std::ssize(Rows().HeroLevel); }
};
