#pragma once

#include "game/shell/GameStateManager.h"

// An empty scene, for tools that need to start again.
class EmptyState final : public OstrelGameState {
 public:
  static constexpr std::string_view StateKey = "EmptyState";
  std::string Name() const override { return std::string(StateKey); }
  std::string SceneID() const override;
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override {}
};

// Stops everything while a pop-up is open, including the start of the game.
class StallState final : public OstrelGameState {
 public:
  static constexpr std::string_view StateKey = "StallState";
  std::string Name() const override { return std::string(StateKey); }
  std::string SceneID() const override { return ""; }
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override {}
};

// Leaves everything, so that the application can be set up again.
class RestartState final : public OstrelGameState {
 public:
  static constexpr std::string_view StateKey = "RestartState";
  std::string Name() const override { return std::string(StateKey); }
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override {}
};
