#pragma once

#include "game/combat/sim/ICharacterController.h"

// Asks the player, and waits for a choice that the rules allow. If no move is enabled, the turn is skipped.
class PlayerCharacterController final : public ICharacterController {
 public:
  CharacterControllerType Type() const override { return CharacterControllerType::PlayerCharacterController; }
  void Setup() override { _isActive = false; }
  bool TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                       CharacterControllerDecision& decision) override;
  void MakeDecision(CombatantInstance& combatant, std::string_view moveId,
                    std::string_view priorityTargetID) override;

  static bool IsValidTarget(const CharacterControllerDecision& decision, CombatantInstance& combatant,
                            const CombatantList& potentialTargets);

 private:
  struct Selection {
    std::string moveId;
    std::string targetId;
  };

  std::optional<Selection> _selection;
  bool _isActive = false;  // the player has been asked
};
