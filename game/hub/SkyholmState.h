#pragma once

#include "game/app/GameStateManager.h"

// The hub: the player stands in the hall above the clouds, from where every feature is reached.
class SkyholmState final : public OstrelGameState {
 public:
  static constexpr std::string_view StateKey = "SkyholmState";
  std::string Name() const override { return std::string(StateKey); }
  std::string SceneID() const override;
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override;
};
