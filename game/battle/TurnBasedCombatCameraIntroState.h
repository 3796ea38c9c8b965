#pragma once

#include "game/shell/GameStateManager.h"

class ArenaPrototype;
class BattleInstance;

// Prepares the arena for the battle in its parameter: music, positions, camera, and the text if there is one.
class TurnBasedCombatCameraIntroState final : public OstrelGameState {
 public:
  static constexpr const char* StateKey = "TurnBasedCombatCameraIntroState";

  std::string Name() const override { return StateKey; }
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override { _battle = nullptr; }

 private:
  void PlayMusic(const ArenaPrototype& arena) const;
  void SwitchToCombatState();

  std::shared_ptr<BattleInstance> _battle;
};
