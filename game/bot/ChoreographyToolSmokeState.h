#pragma once

#include "game/assets/AssetHandle.h"
#include "game/bot/ISmokeToolState.h"

class OverdrawCalculator;

// The choreography tool. Chooses its place and its figure, and measures what it costs to draw a move.
class ChoreographyToolSmokeState final : public ISmokeToolState {
 public:
  explicit ChoreographyToolSmokeState(SmokeTool& smokeTool);

  Status LoadScene(Text newSceneID, Text encounterName) override;
  Status LoadCharacter(Text characterProtoID, bool legendary) override;  // as the only figure
  Status ProfileMove(int32_t moveIndex) override;  // among the moves that players can choose

 private:
  void PlayMove(int32_t moveIndex);
  void OnMoveLoaded(const AssetHandle<Asset>& move);
  void SetupOverdrawTool();
  void OnOverdrawChanged(float overdraw);

  std::string _currentSceneID, _choreoName;
  bool _profiling = false;
  AssetHandle<Asset> _move;
  Ref<OverdrawCalculator> _calculator;
  float _maxOverdraw = -1;
  int32_t _startingParticleSystems = 0, _maxParticleSystems = -1;
};
