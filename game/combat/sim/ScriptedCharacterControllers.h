#pragma once

#include "game/combat/sim/AICharacterController.h"

// Controls the characters of the tutorial's first battle. After its closing move, the enemies give up.
class FTUEAICharacterController final : public AICharacterController {
 public:
  CharacterControllerType Type() const override { return CharacterControllerType::FTUEAICharacterController; }
  bool TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                       CharacterControllerDecision& decision) override;
};

// Controls enraged combatants: they use a basic move against anybody.
class EnrageCharacterController final : public AICharacterController {
 public:
  CharacterControllerType Type() const override { return CharacterControllerType::EnrageCharacterController; }
  bool TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                       CharacterControllerDecision& decision) override;
};
