#include "game/combat/rules/StatModifier.h"

#include "engine/base/Tracked.h"
#include "game/combat/sim/CombatUtils.h"

static const Json::Registered<StatModifier> registered;

void StatModifier::Describe(::Type<StatModifier>& type) {
  type.Base<Modifier>();
  JSON_FIELDS(StatModifier, Stat, StatValue, ScoringType);
}

float StatModifier::GetValue(MoveExecutionInfo& execInfo) const {
  float value = StatValue;
  for (const auto& child : Modifiers) {
    // Check the requirements of every child, and check them first: they may use the battle's random numbers.
    if (!child->CanApply(execInfo) || !IsExactly<StatModifier>(*child)) continue;
    const auto& added = static_cast<const StatModifier&>(*child);
    if (added.Stat != Stat) continue;
    value += CombatUtils::GetCalculatedScore(added.ScoringType, added.GetValue(execInfo), StatValue);
  }
  return value;
}

std::string StatModifier::GetDescription() const {
  return DescribeRule(Type, Stat, StatValue, ScoringType);
}
