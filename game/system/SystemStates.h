#pragma once

#include "game/shell/GameStateManager.h"

// Nothing but an empty scene, for a tool that wants to begin anew.
class EmptyState final : public OstrelGameState {
 public:
  static constexpr std::string_view StateKey = "EmptyState";
  std::string Name() const override { return std::string(StateKey); }
  std::string SceneID() const override;
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override {}
};

// Everything stands still behind a pop-up; the boot waits with it.
class StallState final : public OstrelGameState {
 public:
  static constexpr std::string_view StateKey = "StallState";
  std::string Name() const override { return std::string(StateKey); }
  std::string SceneID() const override { return ""; }
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override {}
};

// Leaves everything that was, so that the application can be set up again.
class RestartState final : public OstrelGameState {
 public:
  static constexpr std::string_view StateKey = "RestartState";
  std::string Name() const override { return std::string(StateKey); }
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override {}
};
