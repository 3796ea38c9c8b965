// What the application provides for the profile, which also works without one.
#include "game/assets/AssetManager.h"
#include "game/battle/results/PlayerLevelUpPopupHub.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/HelpersLookups.h"
#include "game/common/Managed.h"
#include "game/profile/Profile.h"
#include "game/system/notifications/OstrelLocalNotificationQueue.h"
#include "game/system/rating/RateMeUIHub.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/popups/SystemPopups.h"

namespace {

ProfileServices ServicesOf(OstrelApp& app) {
  const LocalizationManager& texts = app.GetLocalizationManager();
  const auto download = [&app](const std::string& asset, const Action<const std::string&>& fetched) {
    AssetManager& assets = app.GetAssetManager();
    if (!assets.IsSetup()) return;
    const std::optional<std::string> bundle = assets.GetBundleName(asset);
    if (bundle) assets.DownloadAsset(*bundle, [fetched, bundle](const std::string&) { fetched(*bundle); });
  };
  const auto sayThatLocalBundlesAreOff = [&texts] {
    SystemPopups::Queue({.title = texts.T("tf_disallow_local_assets_title"),
                         .body = texts.T("tf_disallow_local_assets"),
                         .okButton = texts.T("tf_continue")});
  };
  const auto askToRetry = [&texts](const std::string& textId, const Action<>& again) {
    SystemPopups::Queue({.title = texts.T("tf_retry_error_title"),
                         .body = texts.T(textId),
                         .okButton = texts.T(again ? "tf_retry_error_button" : "tf_continue"),
                         .cancelButton = again ? texts.T("tf_retry_error_cancel") : "",
                         .onOk = again});
  };
  const auto rankedUp = [](const CharacterInstance& hero) {
    if (hero.Rank() >= 2)
      RateMeUIHub::flagForShow("showRateMeRankUp", "characterRankUp",
                               hero.ProtoID() + std::to_string(hero.Rank()));
  };
  const auto announceFullDrip = [&app](int64_t seconds) {
    app.GetLocalNofitQueue().AddLocalNotifsForEventTrigger(
        OstrelLocalNotificationQueue::NotificationDailyDripFull, seconds);
  };
  return {.app = app,
          .config = app.GetGlobalConfig(),
          .design = {app.GetProtoDB(), app.GetProgressionDataManager(), app.GetGlobalConfig(),
                     &Helpers::IsPrestigeActive},
          .characters = app.GetCharacterAttributeIndex(),
          .costs = app.GetCostManager(),
          .recharges = app.GetCurrencyRechargeManager(),
          .dailyDrip = app.GetDailyDripStaticDataManager(),
          .runtimeVars = app.GetRuntimeVarsManager(),
          .options = app.GetOptionsManager(),
          .texts = texts,
          .loginRewards = app.GetLoginRewardManager(),
          .escrow = app.GetEscrowManager(),
          .checkGates = [&app](const Json::Value& extra) { app.GateCheck(extra); },
          .downloadModel = download,
          .sayThatLocalBundlesAreOff = sayThatLocalBundlesAreOff,
          .askToRetry = askToRetry,
          .forceLiveEventsOpen =
              [&app](bool open) { app.GetCampaignManager().ScheduleManager().ForceUnlockAll = open; },
          .celebrateLevelUp = &PlayerLevelUpPopupHub::Show,
          .heroHasRankedUp = rankedUp,
          .announceFullDrip = announceFullDrip,
          .sayThatTeamsWereRefused =
              [&texts] {
                Helpers::QueueBasicPopup(texts.T("teams_refused_title"), texts.T("teams_refused_text"));
              }};
}

// The boot sets it up, once the player has logged in.
const Managed<Profile> managed({.make = [](OstrelApp& app) {
  return std::make_unique<Profile>(ServicesOf(app));
}});

}  // namespace

Profile& OstrelApp::GetProfile() const {
  return managed.Of(*this);
}
