#include "game/combat/sim/TurnInstance.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"

void TurnInstance::Start(CombatantInstance& combatant, const CombatantList& potentialTargets) {
  _combatant = &combatant;
  _decision = {};
  _turnOver = false;
  _potentialTargets->clear();
  std::ranges::copy_if(potentialTargets, std::back_inserter(*_potentialTargets),
                       [](const CombatantInstance* target) { return !target->IsRecalled(); });
  // The controller may still be waiting for a choice, if the last wave ended during a turn.
  combatant.Controller()->Setup();

  _battle.OnTurnBegins(combatant);
  _battle.CallMoveUpdate(MoveExecutionType::BeginTurn, &combatant);
  _battle.CallMoveUpdate(MoveExecutionType::Selected, &combatant);
  if (_battle.Events().IsHeard(BattleWords::CombatantBeginsTurnEventName)) {
    _battle.Events().TriggerEvent(BattleWords::CombatantBeginsTurnEventName, combatant.shared_from_this());
  }
  _battle.ChoreographyForceInputDesired = false;
}

// A combatant that cannot act, or decides to do nothing, skips the turn.
void TurnInstance::Update() {
  if (_combatant->CanAct(*_potentialTargets)) {
    if (!_combatant->TryMakeDecision(*_potentialTargets, _decision)) return;
    if (!_decision.Skip()) ExecuteDecision();
  }
  _turnOver = true;
}

void TurnInstance::ExecuteDecision() {
  const Borrowed<MoveHistoryList> before;
  _battle.GetMovesHistory(*before);
  _history = _decision.ExecuteDecision(*_combatant, *_potentialTargets, *before);
  if (_history) return _battle.QueueMoveHistory(_history);
  LoggingManager::LogWarning("History was null for choreographyID: " +
                             _decision.Move->MoveData()->ChoreographyId);
}

void TurnInstance::PassDecisionToController(std::string_view abilityID,
                                            std::string_view priorityTargetID) const {
  if (_combatant) _combatant->Controller()->MakeDecision(*_combatant, abilityID, priorityTargetID);
}

// Keeps what the meter has beyond the threshold.
void TurnInstance::End() {
  if (std::ranges::find(*_potentialTargets, _combatant) != _potentialTargets->end()) {
    _combatant->DecrementSpeed(_combatant->MaxSpeed());
  }
  _combatant = nullptr;
  _history = nullptr;
}
