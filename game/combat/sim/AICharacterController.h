#pragma once

#include "game/combat/sim/ICharacterController.h"

// The simple AI: it uses the last of its moves that has a worthwhile target. Heroes that fight by themselves,
// enraged combatants and the tutorial's characters choose their targets in the same way.
class AICharacterController : public ICharacterController {
 public:
  CharacterControllerType Type() const override { return CharacterControllerType::AICharacterController; }
  bool TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                       CharacterControllerDecision& decision) override;

  // The targets that the move would get; none if it is not worth using.
  static void FindTargets(const MoveInstance& move, MoveExecutionInfo& execInfo, CombatantInstance& combatant,
                          const CombatantList& potentialTargets, CombatantList& foundTargets);
  // True if the combatant has friends, and nobody on its side taunts yet.
  static bool ShouldUseTaunt(const CombatantInstance& combatant, const CombatantList& potentialTargets);

 protected:
  static void ChooseAmongUsable(CombatantInstance& combatant, const CombatantList& potentialTargets,
                                CharacterControllerDecision& decision);
  // Chooses the last of the moves that can run and finds a target.
  static void ChooseLast(const std::vector<std::shared_ptr<MoveInstance>>& moves,
                         CombatantInstance& combatant, const CombatantList& potentialTargets,
                         CharacterControllerDecision& decision);
};

// Controls the player's heroes while the player only watches.
class PlayerAICharacterController final : public AICharacterController {
 public:
  CharacterControllerType Type() const override {
    return CharacterControllerType::PlayerAICharacterController;
  }
  bool TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                       CharacterControllerDecision& decision) override;
};
