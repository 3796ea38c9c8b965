#pragma once

#include "game/cellar/Event.h"
#include "game/shell/GameStateManager.h"

class BattleInstance;

// What new players see first: the game's name and a few lines of the story. Meanwhile the assets of the first
// battle are loaded.
class FTUEIntroScrollLoadState final : public OstrelGameState {
 public:
  static constexpr const char* StateKey = "FTUEIntroScrollLoadState";
  static constexpr EventName<> EnteredStateEventName{"EnteredFTUEIntroScrollLoadState"};
  static constexpr EventName<> ExitedStateEventName{"ExitedFTUEIntroScrollLoadState"};

  // No `textScrollId`, an empty scene and a time of 0 mean the defaults. An empty text id means no text.
  void InitializeState(std::shared_ptr<BattleInstance> battle, const std::optional<std::string>& textScrollId,
                       const std::string& sceneName, float logoWaitTime);

  std::string Name() const override { return StateKey; }
  void OnStateEntered(const std::any& param) override;
  void OnUpdate() override;
  void OnStateExited() override;

 private:
  Routine PlayIntro();
  void StartDataDownload();
  void OnTextScrollComplete();
  void SwitchToCombatState();

  std::shared_ptr<BattleInstance> _battle;
  std::string _textScrollId;
  float _logoWaitTime = 0;
  bool _textScrollComplete = false, _dataDownloadComplete = false, _downloads = false;
};
