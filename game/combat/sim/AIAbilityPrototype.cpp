#include "game/combat/sim/AIAbilityPrototype.h"

static const Json::Registered<AIAbilityPrototype> registered;

void AIAbilityPrototype::Describe(Type<AIAbilityPrototype>& type) {
  constexpr const char* searchStats[] = {"PrimarySearchStat", "SecondarySearchStat", "TertiarySearchStat"};
  constexpr const char* conditions[] = {"PrimaryCondition", "SecondaryCondition", "TertiaryCondition"};
  type.Base<Prototype>();
  for (size_t step = 0; step < std::size(searchStats); ++step) {
    type.Field(searchStats[step], &AIAbilityPrototype::_searchStats, step);
    type.Field(conditions[step], &AIAbilityPrototype::_conditions, step);
  }
}

void AIAbilityPrototype::OnSetup(const Json::Value&, const ProtoDBManager&) {
  for (size_t step = 0; step < _searchStats.size(); ++step) {
    if (_searchStats[step].empty() || _conditions[step].empty()) continue;
    const SearchCondition search{AsEnum<AISearchType>(_searchStats[step]),
                                 AsEnum<AIConditionType>(_conditions[step])};
    if (search.SearchType != AISearchType::None && search.ConditionType != AIConditionType::None) {
      SearchConditions.push_back(search);
    }
  }
}
