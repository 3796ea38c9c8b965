#include "game/combat/sim/TurnInstance.h"

#include "game/app/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/Borrowed.h"

void TurnInstance::Start(CombatantInstance& combatant, const CombatantList& potentialTargets) {
  _combatant = &combatant;
  _decision = {};
  _turnOver = false;
  _potentialTargets.clear();
  std::ranges::copy_if(potentialTargets, std::back_inserter(_potentialTargets),
                       [](const CombatantInstance* target) { return !target->IsRecalled(); });

  _battle.ClearLastAttackerList();
  _battle.CallMoveUpdate(MoveExecutionType::BeginTurn, &combatant);
  _battle.CallMoveUpdate(MoveExecutionType::Selected, &combatant);
  if (_battle.Events().IsHeard(BattleManager::CombatantBeginsTurnEventName)) {
    _battle.Events().TriggerEvent(BattleManager::CombatantBeginsTurnEventName, combatant.shared_from_this());
  }
  _battle.ChoreographyForceInputDesired = false;
}

// Who cannot act, or decides to do nothing, gives the turn away.
void TurnInstance::Update() {
  if (_combatant->CanAct(_potentialTargets)) {
    if (!_combatant->TryMakeDecision(_potentialTargets, _decision)) return;
    if (!_decision.Skip()) ExecuteDecision();
  }
  _turnOver = true;
}

void TurnInstance::ExecuteDecision() {
  const Borrowed<MoveHistoryList> before;
  _battle.GetMovesHistory(*before);
  _history = _decision.ExecuteDecision(*_combatant, _potentialTargets, *before);
  if (_history) {
    const Borrowed<MoveHistoryList> done;
    done->push_back(_history);
    return _battle.QueueMoveHistory(*done);
  }
  LoggingManager::LogWarning("History was null for choreographyID: " +
                             _decision.Move->MoveData()->ChoreographyId);
}

// What the meter has gathered beyond the threshold stays.
void TurnInstance::End() {
  if (std::ranges::find(_potentialTargets, _combatant) != _potentialTargets.end()) {
    _combatant->DecrementSpeed(_combatant->MaxSpeed());
  }
  _combatant = nullptr;
  _history = nullptr;
}
