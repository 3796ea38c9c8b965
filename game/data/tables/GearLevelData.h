#pragma once

#include "game/data/tables/IStaticData.h"

struct GearLevel {
  AtLeast<1> LevelReq;  // of the hero
  AtLeast<0> RankReq;
  AtLeast<0> UpgradeCost;  // in HeroPoints
  static void Describe(Type<GearLevel>& type);
};

// The requirements for each level of a piece of gear. Levels count from 1.
class GearLevelData : public StaticTable<std::vector<Listed<GearLevel>>> {
 public:
  std::shared_ptr<const GearLevel> GetGearLevel(int32_t level) const {
    return ShareAt(Rows(), int64_t{level} - 1);
  }
  int32_t GetGearMaxLevel() const { return std::ssize(Rows()); }
  int32_t GetUpgradeCost(int32_t gearLevel) const;  // 0 for other levels
  int32_t GetCharacterLevelReq(int32_t gearLevel) const { return Rows().at(gearLevel - 1).LevelReq; }
  int32_t GetCharacterRankReq(int32_t gearLevel) const { return Rows().at(gearLevel - 1).RankReq; }
};
