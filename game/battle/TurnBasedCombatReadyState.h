#pragma once

#include "game/shell/GameStateManager.h"

class BattleInstance;

// The way into a battle: its scene is the battle's arena, and it goes on as soon as that is there.
class TurnBasedCombatReadyState final : public OstrelGameState {
 public:
  static constexpr const char* StateKey = "TurnBasedCombatReadyState";
  static constexpr const char* NoneOverrideArena = "none";

  // All that a battle needs which the server has just started. Its arena is loaded anew, also if it shows.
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
