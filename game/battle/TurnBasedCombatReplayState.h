#pragma once

#include "game/cellar/Listening.h"
#include "game/shell/GameStateManager.h"

class BattleInstance;

// Fetches the recording of an earlier battle, and takes it into the arena.
class TurnBasedCombatReplayState final : public OstrelGameState {
 public:
  static constexpr const char* StateKey = "TurnBasedCombatReplayState";

  std::string Name() const override { return StateKey; }
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override;

 private:
  void OnReplayLoaded(const std::string& replay) const;

  std::shared_ptr<BattleInstance> _battle;
  Listening _heard;
};
