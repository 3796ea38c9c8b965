#pragma once

#include "game/combat/sim/ICharacterController.h"

// Plays a hero like an attentive player: heals those who are hurt, protects the others, and defeats one enemy
// after the other.
class Hand final : public ICharacterController {
 public:
  CharacterControllerType Type() const override {
    return CharacterControllerType::PlayerAICharacterController;
  }
  bool TryMakeDecision(CombatantInstance& hero, CombatantList& everybody,
                       CharacterControllerDecision& decision) override;
};
