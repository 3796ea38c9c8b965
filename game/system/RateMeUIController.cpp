#include "game/system/RateMeUIController.h"

#include "engine/base/Clock.h"
#include "engine/device/Device.h"
#include "game/common/Managed.h"
#include "game/data/config/ExperimentManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"

static const Managed<RateMeUIController> managed({.madeAnew = true, .setUp = &RateMeUIController::Setup});

RateMeUIController& OstrelApp::GetRateMeController() const {
  return managed.Of(*this);
}

std::string RateMeUIController::GetLoadingCategory() const {
  const int32_t variant = _app->GetExperimentManager().GetCurrentVariantForExperiment("RateMeCharacters");
  return variant == ExperimentManager::NO_EXPERIMENT_EXISTS ? "" : "Experiment" + std::to_string(variant);
}

bool RateMeUIController::CanShow() const {
  const GlobalConfigManager& config = _app->GetGlobalConfig();
  const ProfileData& player = _app->GetProfile().ProfileData();
  return !config.androidStoreReviewURL.empty() && _app->GetFTUEManager().IsFTUEComplete() &&
         !_app->GetFTUEManager().IsInFTUEExtra() && !player.NoMoreRateMe &&
         Clock::UtcSeconds() - player.RateMeSeen > config.rateMePopupDelay && !_seenThisSession;
}

void RateMeUIController::Seen() {
  _seenThisSession = true;
  _app->GetProfile().ProfileData().SetRateMeSeen();
}

void RateMeUIController::SetNoMoreRateMe() {
  _app->GetProfile().ProfileData().SetNoMoreRateMe();
}

void RateMeUIController::openStore() const {
  Device::OpenUrl(_app->GetGlobalConfig().androidStoreReviewURL);
}
