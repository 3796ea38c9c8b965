#include "engine/device/Preferences.h"
#include "engine/objects/World.h"
#include "engine/services/GamesPlatform.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/Listening.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/OstrelApp.h"
#include "game/net/session/NetworkManager.h"
#include "game/system/account/AccountConflictController.h"
#include "game/ui/framework/popups/SystemPopups.h"

namespace {

// Signs the player in to the games platform. If that fails, the boot goes on anyway, except for a banned
// account.
class PhaseSocialAuth final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp& hostApp) override;
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  void ResolveCallback(bool success, NimbralHTTPCode code, Json::Value response);
  void ShowBan(const Json::Value& ban);
  void StatTrackSocialAuthDelay(int32_t seconds);

  OstrelApp* _app = nullptr;
  PhaseResponse _response = PhaseResponse::Normal;
  Listening _heard;
};
const Json::Registered<PhaseSocialAuth> registered;

void PhaseSocialAuth::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  TrackingManager::Current().GlobalTrack("socialauth", 1, "start");
  const auto finish = [this] { _response = PhaseResponse::Finished; };
  _heard.On(_app->GetEventManager(), AccountConflictController::AccountConflictResolvedEventName,
            {this, finish});
  _app->GetNetworkManager().Social().socialAuthTrackingCallbacks.Add(
      {this, &PhaseSocialAuth::StatTrackSocialAuthDelay});
  _app->GetNetworkManager().Social().TriggerSocialPlatformAuth({this, &PhaseSocialAuth::ResolveCallback});
}

Phase::PhaseResponse PhaseSocialAuth::Update(BaseApp&) {
  if (_response != PhaseResponse::Finished) return _response;
  TrackingManager::Current().GlobalTrack("socialauth", 1, "end");
  LoggingManager::Log("Exiting PhaseSocialAuth...");
  return _response;
}

void PhaseSocialAuth::Teardown(BaseApp&) {
  _heard.End();
  _app->GetNetworkManager().Social().socialAuthTrackingCallbacks.Remove(
      {this, &PhaseSocialAuth::StatTrackSocialAuthDelay});
}

void PhaseSocialAuth::StatTrackSocialAuthDelay(int32_t seconds) {
  TrackingManager::Current().TrackSocialAuthDelay(seconds);
}

void PhaseSocialAuth::ResolveCallback(bool success, NimbralHTTPCode code, Json::Value response) {
  if (GamesPlatform::Authenticated())
    Preferences::SetString("Social.localUser.userName", GamesPlatform::UserName());
  const Json::Value message = response["message"];
  if (!success && code == NimbralHTTPCode::FORBIDDEN && message["error"].View() == "ACCOUNT_BANNED") {
    return ShowBan(message);
  }
  if (!NetworkManager::IsInAccountConflict()) _response = PhaseResponse::Finished;
}

void PhaseSocialAuth::ShowBan(const Json::Value& ban) {
  constexpr float secondsPerDay = 24 * 60 * 60;
  const int64_t left = ban["expires"].AsLong() / 1000 - ServerTime::Now;
  const float days = std::ceil(static_cast<float>(left) / secondsPerDay);
  const char* body = days <= 1   ? "tf_ban_message_1day"
                     : days <= 3 ? "tf_ban_message_3day"
                                 : "tf_ban_message_permanent";
  const LocalizationManager& texts = _app->GetLocalizationManager();
  SystemPopups::Queue({.title = texts.T("tf_ban_title"),
                       .body = texts.T(body),
                       .okButton = texts.T("tf_ban_button"),
                       .onClosed = &World::Quit,
                       .xButton = false,
                       .importance = PopupImportance::Notification});
}

}  // namespace
