#pragma once

#include "game/combat/sim/AICharacterController.h"

// Plays the figures of the tutorial's first battle. With its closing move the enemies give up.
class FTUEAICharacterController final : public AICharacterController {
 public:
  CharacterControllerType Type() const override { return CharacterControllerType::FTUEAICharacterController; }
  bool TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                       CharacterControllerDecision& decision) override;
};

// Plays whoever is enraged: a basic move against anybody.
class EnrageCharacterController final : public AICharacterController {
 public:
  CharacterControllerType Type() const override { return CharacterControllerType::EnrageCharacterController; }
  bool TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                       CharacterControllerDecision& decision) override;
};
