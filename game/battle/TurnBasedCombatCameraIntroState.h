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
  void OnUpdate() override;
  void OnStateExited() override;

 private:
  void PlayMusic(const ArenaPrototype& arena) const;
  void SwitchToCombatState();

  std::shared_ptr<BattleInstance> _battle;
  std::string _textScroll;  // still has to be played
};
