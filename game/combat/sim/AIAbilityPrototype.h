#pragma once

#include "game/combat/sim/TargetUtils.h"
#include "game/data/records/Prototype.h"

// How the AI looks for the best target of a move: step by step, as long as more than one is left.
class AIAbilityPrototype : public Prototype {
 public:
  std::vector<SearchCondition> SearchConditions;

  static void Describe(Type<AIAbilityPrototype>& type);

 private:
  void OnSetup(const Json::Value& data, const ProtoDBManager& protoDB) override;

  // The three steps, as the data spells them.
  std::array<std::string, 3> _searchStats;
  std::array<std::string, 3> _conditions;
};
