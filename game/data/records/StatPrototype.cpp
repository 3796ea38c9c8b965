#include "game/data/records/StatPrototype.h"

static const Json::Registered<StatPrototype> registered;

void StatPrototype::Describe(Type<StatPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(StatPrototype, Name, Abbreviation, Description, HeroStat, IsInteger, PowerScoreOffset,
              PowerScoreMultiplier);
}

void StatPrototype::OnSetup(const Json::Value& data, const ProtoDBManager&) {
  HeroStat = AsEnum<::HeroStat>(data["HeroStat"]);
}
