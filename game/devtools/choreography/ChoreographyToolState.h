#pragma once

#include "game/shell/GameStateManager.h"

// A stage for trying out choreographies: an arena without a battle. The device remembers which arena.
class ChoreographyToolState final : public OstrelGameState {
 public:
  static constexpr const char* StateKey = "ChoreographyToolState";
  static constexpr const char* DefaultScene = "ArenaTerrace";

  std::string Name() const override { return StateKey; }
  std::string SceneID() const override;
  void SetSceneID(std::string id) override;  // may also be the path of a scene
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override;
  void Reload();  // leaves, and returns to the scene that is now chosen

 private:
  bool _wasInOfflineMode = false;
};
