#pragma once

#include "game/shell/GameStateManager.h"

class BattleInstance;

// Loads a battle: the scene of this state is the arena, and the battle begins once that is loaded.
class TurnBasedCombatReadyState final : public OstrelGameState {
 public:
  static constexpr const char* StateKey = "TurnBasedCombatReadyState";
  static constexpr const char* NoneOverrideArena = "none";

  // Enters a battle that the server has just started. The arena is always reloaded, even if it is on screen.
  static void Begin(OstrelApp& app, std::shared_ptr<BattleInstance> battle);

  void OnStartBattleServerCallResponse() { _serverResponded = true; }
  void InitializeState(std::shared_ptr<BattleInstance> battle);

  std::string Name() const override { return StateKey; }
  void OnStateEntered(const std::any& param) override;
  void OnUpdate() override;
  void OnStateExited() override { InitializeState(nullptr); }

 private:
  std::string SceneOf(const BattleInstance& battle) const;

  std::shared_ptr<BattleInstance> _battle;
  bool _serverResponded = false;
};
