#pragma once

#include "game/data/tables/IStaticData.h"

class CurrencyPrototype;

struct PrestigeCostData {
  CostId CostID;
  AtLeast<0> CharacterShards;
  static void Describe(Type<PrestigeCostData>& type);
};

struct PrestigeConfig {
  AtLeast<1> minLevel;
  AtLeast<0> minRank;
  AtLeast<0, float> maxPrestigeBonus;  // percent for each prestige
  Id<CurrencyPrototype> skinChangeCurrencyType;
  AtLeast<0> skinChangeCurrencyAmount;
  std::vector<PrestigeCostData> prestigeCost;
  static void Describe(Type<PrestigeConfig>& type);
};

// When a hero can get prestige and start again, what that costs each time, and what it brings.
class PrestigeConfigData : public StaticTable<PrestigeConfig> {
 public:
  int32_t MinLevel() const { return Rows().minLevel; }
  int32_t MinRank() const { return Rows().minRank; }
  float MaxPrestigeBonus() const { return Rows().maxPrestigeBonus; }
  const std::string& SkinChangeCurrencyType() const { return Rows().skinChangeCurrencyType; }
  int32_t SkinChangeCurrencyAmount() const { return Rows().skinChangeCurrencyAmount; }
  int32_t MaxPrestigeTimes() const { return std::ssize(Rows().prestigeCost); }
  // What each prestige adds to stats. Do not divide by 100 instead: the result would differ from the server's
  // in the last bit.
  float PrestigeMultiplier() const { return Rows().maxPrestigeBonus * 0.01f; }
  // `prestigeLevelIndex` is how often the hero has done it before. Null if that was the last time.
  std::shared_ptr<const PrestigeCostData> GetPrestigeCostData(int32_t prestigeLevelIndex) const {
    return ShareAt(Rows().prestigeCost, prestigeLevelIndex);
  }
};
