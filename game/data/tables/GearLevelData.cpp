#include "game/data/tables/GearLevelData.h"

void GearLevel::Describe(Type<GearLevel>& type) {
  JSON_FIELDS(GearLevel, LevelReq, RankReq, UpgradeCost);
}

int32_t GearLevelData::GetUpgradeCost(int32_t gearLevel) const {
  const std::shared_ptr<const GearLevel> level = GetGearLevel(gearLevel);
  return level ? level->UpgradeCost : 0;
}
