#include "game/data/tables/PrestigeConfigData.h"

void PrestigeCostData::Describe(Type<PrestigeCostData>& type) {
  type.Field("prestigeCostId", &PrestigeCostData::CostID);
  type.Field("prestigeShardsAmount", &PrestigeCostData::CharacterShards);
}

void PrestigeConfig::Describe(Type<PrestigeConfig>& type) {
  JSON_FIELDS(PrestigeConfig, minLevel, minRank, maxPrestigeBonus, skinChangeCurrencyType,
              skinChangeCurrencyAmount, prestigeCost);
}
