#pragma once

#include "game/cellar/Event.h"
#include "game/system/loading/LoadingScreenManager.h"

class OstrelApp;

// Covers every change of scene but the first with the loading screen, and tells that how far the downloads
// have come. The names of its events see it from the game's side, which closes when the screen opens.
class LoadingScreenUC : public Tracked {
 public:
  static constexpr EventName<> LoadingPopupClosedEvent{"LoadingPopupClosed"};  // the screen covers the view
  static constexpr EventName<float> ChangeLoadingProgressValue{"LoadingProgressValueChange"};  // 0 to 1
  static constexpr EventName<> LoadingComplete{"LoadingScreenLoadingComplete"};  // the new scene is there
  static constexpr EventName<> LoadingPopupOpenedEvent{"LoadingPopupOpened"};    // the screen goes

  // What the screen is entered with.
  struct LoadingScreenParams {
    LoadingScreenManager::ScreenParams loadingManagerParams;
    std::string statusMessageContext;  // of the hint
    Ref<LoadingScreenUC> screenController;
  };

  void Setup(OstrelApp& app);
  void Teardown() { _app = nullptr; }
  void OnUpdate();

  void Show();  // for the application's next transition
  bool IsShowingLoadingScreen() const { return _isTrackingProgress; }

  // --- told by the screen
  void OnLoadingScreenClosed();
  void OnLoadingScreenOpen();

 private:
  std::string CategoryOfNextScene() const;  // battle/TurnBasedCombatReadyState.cpp

  Ref<OstrelApp> _app;  // between Setup and Teardown
  bool _isTrackingProgress = false;
  float _progress = 0;  // the highest of this showing
};
