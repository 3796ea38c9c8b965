#pragma once

#include "game/combat/sim/ICharacterController.h"

// The AI of the enemies. The profile of its character says how often it uses each kind of move, and how often
// it picks the best target.
class AICharacterControllerV2 final : public ICharacterController {
 public:
  CharacterControllerType Type() const override { return CharacterControllerType::AICharacterControllerV2; }
  bool TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                       CharacterControllerDecision& decision) override;

  // Null if there are no candidates.
  static CombatantInstance* GetOptimalTarget(CombatantInstance& combatant, const MoveInstance& move,
                                             const CombatantList& potentialTargets);
  static CombatantInstance* GetRandomTarget(CombatantInstance& combatant, const MoveInstance& move,
                                            const CombatantList& potentialTargets);
};
