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

void Json::FieldOf<std::map<HeroStat, float>>::Read(std::map<HeroStat, float>& stats, const Value& value,
                                                    Reading& reading) {
  stats.clear();
  for (const auto [name, amount] : value.Members()) {
    if (const std::optional<int32_t> stat = EnumTableOf(HeroStat()).Find(name)) {
      FieldOf<float>::Read(stats[static_cast<HeroStat>(*stat)], amount, reading);
    } else {
      reading.Problem("there is no stat \"" + std::string(name) + "\"");
    }
  }
}

Json::Value Json::FieldOf<std::map<HeroStat, float>>::Write(const std::map<HeroStat, float>& stats) {
  Value value = Value::Object();
  for (const auto& [stat, amount] : stats) value.SetItem(NameOf(stat), amount);
  return value;
}
