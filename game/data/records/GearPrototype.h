#pragma once

#include "game/cellar/HeroStat.h"
#include "game/data/records/Prototype.h"
#include "game/data/records/Reward.h"

// A piece of gear at one of its ranks.
struct GearRankData {
  using Bonuses = std::vector<std::pair<HeroStat, float>>;  // in the order of the record

  std::string Rarity;
  AtLeast<0> UpgradeCost;
  std::vector<Reward> RecipeList;
  Bonuses Stats;
  static void Describe(Type<GearRankData>& type);
};

class GearPrototype : public Prototype {
 public:
  TextId Name;
  SpriteId Icon;
  TextId Description;
  std::vector<GearRankData> RankData;

  const GearRankData& GetGearRankData(int32_t rank) const { return RankData.at(rank - 1); }  // from 1

  static void Describe(Type<GearPrototype>& type);
};

template <>
struct Json::FieldOf<GearRankData::Bonuses> : PlainField<GearRankData::Bonuses> {
  static void Read(GearRankData::Bonuses& stats, const Value& value, Reading& reading);
  static Value Write(const GearRankData::Bonuses& stats);
};
