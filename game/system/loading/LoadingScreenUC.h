#pragma once

#include "game/cellar/Event.h"
#include "game/system/loading/LoadingScreenManager.h"

class OstrelApp;

// Shows the loading screen during every change of scene except the first, and tells it the progress of the
// downloads. Its events describe the game behind it: the game closes when the loading screen opens.
class LoadingScreenUC : public Tracked {
 public:
  static constexpr EventName<> LoadingPopupClosedEvent{"LoadingPopupClosed"};  // the loading screen is open
  static constexpr EventName<float> ChangeLoadingProgressValue{"LoadingProgressValueChange"};  // 0 to 1
  static constexpr EventName<> LoadingComplete{"LoadingScreenLoadingComplete"};  // the new scene has loaded
  static constexpr EventName<> LoadingPopupOpenedEvent{"LoadingPopupOpened"};    // the loading screen closes

  // The parameter of the loading screen.
  struct LoadingScreenParams {
    LoadingScreenManager::ScreenParams loadingManagerParams;
    std::string statusMessageContext;  // for the hint
    Ref<LoadingScreenUC> screenController;
  };

  void Setup(OstrelApp& app);
  void Teardown() { _app = nullptr; }
  void OnUpdate();

  void Show();  // for the application's next transition
  bool IsShowingLoadingScreen() const { return _isShown; }
  void CountFromNow();  // called when the old scene is gone, and the new one begins to load

  // --- called by the loading screen. These names, too, describe the game behind it.
  void OnLoadingScreenClosed();  // the loading screen is open
  void OnLoadingScreenOpen();    // the loading screen closes

 private:
  std::string CategoryOfNextScene() const;  // battle/TurnBasedCombatReadyState.cpp

  Ref<OstrelApp> _app;  // between Setup and Teardown
  bool _isShown = false;
  std::optional<float> _progress;  // the highest value since CountFromNow
};
