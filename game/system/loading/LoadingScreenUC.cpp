#include "game/system/loading/LoadingScreenUC.h"

#include "game/assets/AssetManager.h"
#include "game/assets/audio/MusicManager.h"
#include "game/cellar/Files.h"
#include "game/common/Managed.h"
#include "game/system/loading/LoadingScreenHub.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/Tendril.h"

static const Managed<LoadingScreenUC> screen({.madeAnew = true,
                                              .setUp = &LoadingScreenUC::Setup,
                                              .update = &LoadingScreenUC::OnUpdate,
                                              .tearDown = &LoadingScreenUC::Teardown});

LoadingScreenUC& OstrelApp::GetLoadingScreenController() const {
  return screen.Of(*this);
}

void LoadingScreenUC::Setup(OstrelApp& app) {
  _app = &app;
}

void LoadingScreenUC::Show() {
  const std::string category = CategoryOfNextScene();
  _app->GetMusicManager().PlayTrackIfKnown(MusicManager::LoadingTrack);

  const auto params = std::make_shared<LoadingScreenParams>();
  if (const auto* screen = _app->GetLoadingScreenManager().GetAssetInfoForCategory(category))
    params->loadingManagerParams = *screen;
  const bool leadsHome = _app->GetNextTransition().value().NextSceneID == Files::launchScene;
  params->statusMessageContext = leadsHome ? "zozerev.loadingscreen" : "battle.loadingscreen";
  params->screenController = this;
  // The next screen may open before this one closes. Returning to this one would load everything again.
  constexpr int32_t flags =
      static_cast<int32_t>(TendrilFlag::NoNavigation) | static_cast<int32_t>(TendrilFlag::Transitory);
  _app->GetUIManager().Show(LoadingScreenHub::UIKey, params, 0, UILayerEnums::LoadingPopupLayer, nullptr, {},
                            flags);

  _progress.reset();
  _isShown = true;
}

// Before, the screen's own picture and music are the only downloads, and would soon be at 100%.
void LoadingScreenUC::CountFromNow() {
  if (!_isShown) return;
  _app->GetAssetManager().StartDownloadProgressWindow();
  _progress = 0;
}

void LoadingScreenUC::OnUpdate() {
  if (!_isShown || !_progress || !_app) return;
  if (const float now = _app->GetAssetManager().GetDownloadProgress().fraction; now > *_progress) {
    _progress = now;
    _app->GetEventManager().QueueEvent(ChangeLoadingProgressValue, now);
  }
}

void LoadingScreenUC::OnLoadingScreenClosed() {
  if (_app) _app->GetEventManager().QueueEvent(LoadingPopupClosedEvent);
}

void LoadingScreenUC::OnLoadingScreenOpen() {
  if (_app) _app->GetEventManager().QueueEvent(LoadingPopupOpenedEvent);
  _isShown = false;
}
