#include "game/combat/rules/HistoryFilter.h"

#include "game/combat/rules/AppliedEffectAbilities.h"
#include "game/combat/rules/ApplyModifierAbility.h"
#include "game/combat/rules/MarkerAbilities.h"
#include "game/combat/rules/MoveData.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatantInstance.h"

void HistoryFilter::Describe(Type<HistoryFilter>& type) {
  JSON_FIELDS(HistoryFilter, AbilityResult, ExecutionType, CheckMoveExecType, MoveExecutionType);
}

bool HistoryFilter::IsMadeForWantedEvent(const MoveHistory& move) const {
  return !CheckMoveExecType || (move.move && move.move->ExecutionType == MoveExecutionType);
}

bool HistoryFilter::Considers(const MoveHistory& move) const {
  return move.executionType == ExecutionType && IsMadeForWantedEvent(move);
}

bool HistoryFilter::Reached(const AbilityHistory& ability, const CombatantInstance& combatant) const {
  return std::ranges::any_of(ability.executionList, [&](const ExecutionHistory& execution) {
    return execution.targetId == combatant.Id() && execution.executionResult == AbilityResult;
  });
}

bool HistoryFilter::WasAffectedByAbility(const CombatantInstance& combatant, const MoveHistoryList& history,
                                         std::string_view abilityType) const {
  const bool isDeath = abilityType == DeathCombatAbility::TypeID;
  const bool isDying = isDeath && combatant.IsDead() && !combatant.IsFullyDead();
  const auto isWanted = [&](const ExecutionHistory& execution) {
    return execution.targetId == combatant.Id() &&
           (execution.executionResult == AbilityResult ||
            (execution.executionResult == AbilityExecutionResultType::CriticalHit &&
             AbilityResult == AbilityExecutionResultType::Hit));
  };
  return std::ranges::any_of(history, [&](const auto& move) {
    // Deaths that a chosen move causes count as part of it.
    const bool isDeathCheck =
        ExecutionType == ::MoveExecutionType::Selected && move->moveId == DeathCheckAbility::moveId;
    if (!isDeathCheck && move->executionType != ExecutionType) return false;
    if (!IsMadeForWantedEvent(*move)) return false;
    return isDying || std::ranges::any_of(move->abilityHistoryList, [&](const AbilityHistory& ability) {
             return (ability.abilityType == abilityType ||
                     (isDeath && ability.abilityType == DeathCheckAbility::TypeID)) &&
                    std::ranges::any_of(ability.executionList, isWanted);
           });
  });
}

const Modifier* HistoryFilter::AppliedModifier(const AbilityHistory& ability) {
  const auto* applying = dynamic_cast<const ApplyModifierAbility*>(ability.ability.get());
  return applying ? applying->Modifier.get() : nullptr;
}

std::optional<StatusEffectTagType> HistoryFilter::AppliedTag(const AbilityHistory& ability,
                                                             const CombatantInstance& combatant) {
  if (const Modifier* modifier = AppliedModifier(ability)) return modifier->Tag;
  const auto* applying = dynamic_cast<const ApplyMoveCombatAbility*>(ability.ability.get());
  const auto move = applying ? combatant.Battle().Moves().GetMoveById(applying->MoveId) : nullptr;
  if (!move) return std::nullopt;
  return move->StatusEffectTag;
}
