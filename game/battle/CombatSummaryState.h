#pragma once

#include "game/shell/GameStateManager.h"

// The state after a battle, still in its arena. The result screen that it opens leads on from here.
class CombatSummaryState final : public OstrelGameState {
 public:
  static constexpr const char* StateKey = "CombatSummaryState";

  std::string Name() const override { return StateKey; }
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override {}
};
