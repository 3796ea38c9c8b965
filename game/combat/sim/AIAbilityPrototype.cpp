#include "game/combat/sim/AIAbilityPrototype.h"

static const Json::Registered<AIAbilityPrototype> registered;

void AIAbilityPrototype::Describe(Type<AIAbilityPrototype>& type) {
  type.Base<Prototype>();
}

void AIAbilityPrototype::OnSetup(const Json::Value& data, const ProtoDBManager&) {
  for (const std::string step : {"Primary", "Secondary", "Tertiary"}) {
    const Json::Value searchStat = data[step + "SearchStat"];
    const Json::Value condition = data[step + "Condition"];
    if (searchStat.IsEmpty() || condition.IsEmpty()) continue;
    const SearchCondition search{AsEnum<AISearchType>(searchStat), AsEnum<AIConditionType>(condition)};
    if (search.SearchType != AISearchType::None && search.ConditionType != AIConditionType::None) {
      SearchConditions.push_back(search);
    }
  }
}
