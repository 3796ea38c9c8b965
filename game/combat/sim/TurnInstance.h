#pragma once

#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/ICharacterController.h"

class BattleModel;

// One combatant's turn: it begins, waits for a decision, runs the chosen move and ends.
class TurnInstance {
 public:
  explicit TurnInstance(BattleModel& battle) : _battle(battle) {}

  void Start(CombatantInstance& combatant, const CombatantList& potentialTargets);
  void Update();
  void End();
  void PassDecisionToController(std::string_view abilityID, std::string_view priorityTargetID) const;

  bool Initialized() const { return _combatant != nullptr; }  // a turn is running
  bool IsOver() const { return _turnOver; }
  CombatantInstance* Combatant() const { return _combatant; }
  const CharacterControllerDecision& Decision() const { return _decision; }
  const std::shared_ptr<MoveHistory>& History() const { return _history; }  // what the chosen move did

 private:
  void ExecuteDecision();

  BattleModel& _battle;
  CombatantInstance* _combatant = nullptr;
  Borrowed<CombatantList> _potentialTargets;
  CharacterControllerDecision _decision;
  std::shared_ptr<MoveHistory> _history;
  bool _turnOver = false;
};
