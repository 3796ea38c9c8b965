#pragma once

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/sim/MoveExecutionInfo.h"

// What a rule that looks back on the battle wants to see there: the moves it considers, and the outcome that
// their abilities must have had for somebody.
class HistoryFilter {
 public:
  AbilityExecutionResultType AbilityResult = AbilityExecutionResultType::Hit;
  ::MoveExecutionType ExecutionType = ::MoveExecutionType::None;  // the event in which a move ran
  bool CheckMoveExecType = false;
  ::MoveExecutionType MoveExecutionType = ::MoveExecutionType::None;  // the event it is made for, if checked

  bool Considers(const MoveHistory& move) const;
  bool Reached(const AbilityHistory& ability, const CombatantInstance& combatant) const;
  // A critical hit is a hit, too, and whoever is about to die was affected by its death already.
  bool WasAffectedByAbility(const CombatantInstance& combatant, const MoveHistoryList& history,
                            std::string_view abilityType) const;

  // What the ability put on its targets: null or nothing if it is of another kind.
  static const Modifier* AppliedModifier(const AbilityHistory& ability);
  static std::optional<StatusEffectTagType> AppliedTag(const AbilityHistory& ability,
                                                       const CombatantInstance& combatant);

  static void Describe(Type<HistoryFilter>& type);

 private:
  bool IsMadeForWantedEvent(const MoveHistory& move) const;
};
