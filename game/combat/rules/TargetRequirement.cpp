#include "game/combat/rules/TargetRequirement.h"

#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatSimHelpers.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/TargetUtils.h"

void TargetRequirement::Describe(::Type<TargetRequirement>& type) {
  type.Base<Requirement>();
  JSON_FIELDS(TargetRequirement, TargetType, TargetStatus);
}

bool TargetRequirement::MeetsRequirement(MoveExecutionInfo& execInfo) const {
  if (!CanApply(execInfo)) return true;
  const Borrowed<CombatantList> combatants;
  CombatSimHelpers::GetTargetsFromExecInfo(execInfo, TargetType, *combatants);
  if (LooksAtStatus()) TargetUtils::FilterTargetsByAliveStatus(TargetStatus, *combatants);
  return IsMetByAll(*combatants, execInfo);
}

bool TargetRequirement::IsMetByAll(const CombatantList& combatants, const MoveExecutionInfo& execInfo) const {
  return std::ranges::all_of(combatants,
                             [&](const CombatantInstance* each) { return IsMetBy(*each, execInfo); });
}

std::ptrdiff_t TargetRequirement::Needed(BattleWords::CharactersAffectedType amount,
                                         const CombatantList& found) {
  return amount == BattleWords::CharactersAffectedType::All ? std::ssize(found)
                                                            : static_cast<std::ptrdiff_t>(amount);
}

std::ptrdiff_t TargetRequirement::CountMetBy(const CombatantList& combatants,
                                             const MoveExecutionInfo& execInfo) const {
  return std::ranges::count_if(combatants,
                               [&](const CombatantInstance* each) { return IsMetBy(*each, execInfo); });
}

std::string TargetRequirement::Targets() const {
  return DescribeSetting(TargetType, TargetStatus);
}

bool CountingRequirement::Suits(std::ptrdiff_t count) const {
  return CombatUtils::CheckConditionalValue(static_cast<float>(count), static_cast<float>(WantedCount),
                                            CheckCondition);
}

bool CountingRequirement::IsMetByAll(const CombatantList& combatants,
                                     const MoveExecutionInfo& execInfo) const {
  if (TargetCheckType == TargetEvaluationType::EachCombatant) {
    return TargetRequirement::IsMetByAll(combatants, execInfo);
  }
  std::ptrdiff_t sum = 0;
  for (const CombatantInstance* combatant : combatants) sum += Count(*combatant);
  return Suits(sum);
}
