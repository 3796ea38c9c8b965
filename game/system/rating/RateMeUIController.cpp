#include "game/system/rating/RateMeUIController.h"

#include "engine/base/Clock.h"
#include "engine/device/Device.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/ExperimentManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"

static const Managed<RateMeUIController> controller({.madeAnew = true});

RateMeUIController& OstrelApp::GetRateMeController() const {
  return controller.Of(*this);
}

std::string RateMeUIController::GetLoadingCategory() const {
  const int32_t variant = App().GetExperimentManager().GetCurrentVariantForExperiment("RateMeCharacters");
  return variant == ExperimentManager::NO_EXPERIMENT_EXISTS ? "" : "Experiment" + std::to_string(variant);
}

bool RateMeUIController::CanShow() const {
  const GlobalConfigManager& config = App().GetGlobalConfig();
  const ProfileData& player = App().GetProfile().ProfileData();
  return !config.androidStoreReviewURL.empty() && App().GetFTUEManager().IsFTUEComplete() &&
         !App().GetFTUEManager().IsInFTUEExtra() && !player.NoMoreRateMe &&
         Clock::UtcSeconds() - player.RateMeSeen > config.rateMePopupDelay && !_seenThisSession;
}

void RateMeUIController::Seen() {
  _seenThisSession = true;
  App().GetProfile().ProfileData().SetRateMeSeen();
}

void RateMeUIController::SetNoMoreRateMe() {
  App().GetProfile().ProfileData().SetNoMoreRateMe();
}

void RateMeUIController::openStore() const {
  Device::OpenUrl(App().GetGlobalConfig().androidStoreReviewURL);
}
