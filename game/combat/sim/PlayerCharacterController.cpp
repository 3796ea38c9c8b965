#include "game/combat/sim/PlayerCharacterController.h"

#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/TargetUtils.h"

namespace {

bool HasAChoice(CombatantInstance& combatant, const CombatantList& targets) {
  const Borrowed<CombatantInstance::MoveEntries> moves;
  combatant.FindSelectableMoves(*moves);
  return std::ranges::any_of(
      *moves, [&](const auto& move) { return move->GetMoveStatus(combatant, targets).IsEnabled(); });
}

}  // namespace

bool PlayerCharacterController::TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                                                CharacterControllerDecision& decision) {
  BattleModel& battle = combatant.Battle();
  if (battle.Paused) return false;
  if (!HasAChoice(combatant, potentialTargets)) {
    decision = {};
    _isActive = false;
    return true;
  }
  if (!_isActive) {
    _isActive = true;
    _selection.reset();
    battle.Events().QueueEvent(BattleWords::RequestSelectAbilityEvent, combatant.shared_from_this());
  }
  if (!_selection) return false;

  const Selection selection = *std::exchange(_selection, std::nullopt);
  const CharacterControllerDecision chosen{combatant.GetMoveById(selection.moveId),
                                           FindById(potentialTargets, selection.targetId)};
  if (chosen.Skip() || !IsValidTarget(chosen, combatant, potentialTargets)) {
    battle.Events().QueueEvent(BattleWords::InvalidSelectionEvent, combatant.Id());
    return false;  // the screen lets the player choose again
  }
  decision = chosen;
  _isActive = false;
  battle.Events().QueueEvent(BattleWords::ValidSelectionEvent, combatant.Id());
  return true;
}

void PlayerCharacterController::MakeDecision(CombatantInstance&, std::string_view moveId,
                                             std::string_view priorityTargetID) {
  _selection = {std::string(moveId), std::string(priorityTargetID)};
}

bool PlayerCharacterController::IsValidTarget(const CharacterControllerDecision& decision,
                                              CombatantInstance& combatant,
                                              const CombatantList& potentialTargets) {
  const MoveInstance& move = *decision.Move;
  CombatantInstance* target = decision.PriorityTarget;
  if (!target) return true;
  const bool isFriend = target->FactionID() == combatant.FactionID();
  if (move.FirstAbilityTargetsFriendly()) {
    return isFriend && target->IsDead() == move.FirstAbilityTargetsDead();
  }

  switch (const AbilityTargetType targetType = move.FirstAbilityTargetType()) {
    case AbilityTargetType::EnemySingle:
    case AbilityTargetType::Any:
    case AbilityTargetType::All:
    case AbilityTargetType::AnyExcludeSelf:
    case AbilityTargetType::AllExcludeSelf: {
      const Borrowed<CombatantList> candidates;
      TargetUtils::GetTargetsByTargetType(combatant, targetType, potentialTargets, *candidates);
      TargetUtils::FilterTargetsByAliveStatus(
          move.FirstAbilityTargetsDead() ? TargetStatusType::Dead : TargetStatusType::Alive, *candidates);
      return std::ranges::find(*candidates, target) != candidates->end();
    }
    default:
      return !isFriend;
  }
}
