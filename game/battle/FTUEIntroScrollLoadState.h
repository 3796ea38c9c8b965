#pragma once

#include "game/cellar/Event.h"
#include "game/shell/GameStateManager.h"

class BattleInstance;

// How the game begins for who is new: its name, a few lines of the story, and the first battle, whose assets
// arrive meanwhile.
class FTUEIntroScrollLoadState final : public OstrelGameState {
 public:
  static constexpr const char* StateKey = "FTUEIntroScrollLoadState";
  static constexpr EventName<> EnteredStateEventName{"EnteredFTUEIntroScrollLoadState"};
  static constexpr EventName<> ExitedStateEventName{"ExitedFTUEIntroScrollLoadState"};

  // Without a scroll's id, the usual one; with an empty one, none. An empty scene and no time are the usual.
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
