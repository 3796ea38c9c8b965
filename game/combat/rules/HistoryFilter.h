#pragma once

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/sim/MoveExecutionInfo.h"

// For rules that depend on earlier moves: which of those moves count, and which outcome their abilities must
// have had for a combatant.
class HistoryFilter {
 public:
  AbilityExecutionResultType AbilityResult = AbilityExecutionResultType::Hit;
  ::MoveExecutionType ExecutionType = ::MoveExecutionType::None;  // the event in which a move ran
  bool CheckMoveExecType = false;
  ::MoveExecutionType MoveExecutionType = ::MoveExecutionType::None;  // the move's own event, if checked

  bool Considers(const MoveHistory& move) const;
  bool Reached(const AbilityHistory& ability, const CombatantInstance& combatant) const;
  // A critical hit counts as a hit. A combatant that is about to die counts as already affected by its death.
  bool WasAffectedByAbility(const CombatantInstance& combatant, const MoveHistoryList& history,
                            std::string_view abilityType) const;

  // What the ability applied to its targets; null or empty if it is of another kind.
  static const Modifier* AppliedModifier(const AbilityHistory& ability);
  static std::optional<StatusEffectTagType> AppliedTag(const AbilityHistory& ability,
                                                       const CombatantInstance& combatant);

  static void Describe(Type<HistoryFilter>& type);

 private:
  bool IsMadeForWantedEvent(const MoveHistory& move) const;
};
