#pragma once

#include "game/combat/sim/ICharacterController.h"

// Plays a hero as somebody would who looks at the fight: heals whoever is hurt, stands before the others, and
// brings down one enemy after the other.
class Hand final : public ICharacterController {
 public:
  CharacterControllerType Type() const override {
    return CharacterControllerType::PlayerAICharacterController;
  }
  bool TryMakeDecision(CombatantInstance& hero, CombatantList& everybody,
                       CharacterControllerDecision& decision) override;
};
