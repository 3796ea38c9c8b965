#pragma once

#include "game/combat/sim/ICharacterController.h"

// The plain AI: takes the last of its moves that finds somebody worth it. The hero that fights alone, the
// enraged and the tutorial's figures choose their targets the same way.
class AICharacterController : public ICharacterController {
 public:
  CharacterControllerType Type() const override { return CharacterControllerType::AICharacterController; }
  bool TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                       CharacterControllerDecision& decision) override;

  // Whom the move would aim at; nobody if it is not worth using.
  static void FindTargets(const MoveInstance& move, MoveExecutionInfo& execInfo, CombatantInstance& combatant,
                          const CombatantList& potentialTargets, CombatantList& foundTargets);
  // The combatant has friends, and nobody on its side taunts yet.
  static bool ShouldUseTaunt(const CombatantInstance& combatant, const CombatantList& potentialTargets);

 protected:
  static void ChooseAmongUsable(CombatantInstance& combatant, const CombatantList& potentialTargets,
                                CharacterControllerDecision& decision);
  // The last of the moves that can run and finds a target.
  static void ChooseLast(const std::vector<std::shared_ptr<MoveInstance>>& moves,
                         CombatantInstance& combatant, const CombatantList& potentialTargets,
                         CharacterControllerDecision& decision);
};

// Plays the player's heroes while the player only watches.
class PlayerAICharacterController final : public AICharacterController {
 public:
  CharacterControllerType Type() const override {
    return CharacterControllerType::PlayerAICharacterController;
  }
  bool TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                       CharacterControllerDecision& decision) override;
};
