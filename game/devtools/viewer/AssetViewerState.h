#pragma once

#include "game/shell/GameStateManager.h"

// Shows artists their published models (AssetViewerManager.h).
class AssetViewerState final : public OstrelGameState {
 public:
  static constexpr const char* StateKey = "AssetViewerState";

  std::string Name() const override { return StateKey; }
  std::string SceneID() const override { return "AssetViewer"; }
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override;
};
