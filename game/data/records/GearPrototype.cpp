#include "game/data/records/GearPrototype.h"

static const Json::Registered<GearPrototype> registered;

void GearRankData::Describe(Type<GearRankData>& type) {
  JSON_FIELDS(GearRankData, Rarity, UpgradeCost, Stats);
  type.Field("Recipe", &GearRankData::RecipeList);
}

void GearPrototype::Describe(Type<GearPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(GearPrototype, Name, Icon, Description, RankData);
}

void Json::FieldOf<GearRankData::Bonuses>::Read(GearRankData::Bonuses& stats, const Value& value,
                                                Reading& reading) {
  stats.clear();
  for (const auto [name, amount] : value.Members()) {
    if (const std::optional<int32_t> stat = EnumTableOf(HeroStat()).Find(name)) {
      FieldOf<float>::Read(stats.emplace_back(static_cast<HeroStat>(*stat), 0).second, amount, reading);
    } else {
      reading.Problem("there is no stat \"" + std::string(name) + "\"");
    }
  }
}

Json::Value Json::FieldOf<GearRankData::Bonuses>::Write(const GearRankData::Bonuses& stats) {
  Value value = Value::Object();
  for (const auto& [stat, amount] : stats) value.SetItem(NameOf(stat), amount);
  return value;
}
