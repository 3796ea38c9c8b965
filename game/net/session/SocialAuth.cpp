#include "game/net/session/SocialAuth.h"

#include "engine/device/Preferences.h"
#include "engine/services/GamesPlatform.h"
#include "game/cellar/LoggingManager.h"
#include "game/net/session/NetworkManager.h"
#include "game/shell/BaseApp.h"
#include "json/Writer.h"

static constexpr int32_t socialAuthTrackingInterval = 5;
static constexpr int32_t socialAuthPanicPopupTimeout = 30;
static const std::string declinedKey = "Social.localUser.socialLoginDeclined";

void SocialAuth::Teardown() {
  CancelSocialAuthTracking();
  _hasShownSocialAuthTimeout = false;
}

bool SocialAuth::HasUserDecidedToDeclineSocialAuth() {
  return Preferences::GetInt(declinedKey) == 1;
}

void SocialAuth::SetHasUserDecidedToDeclineSocialAuth(bool declined) {
  Preferences::SetInt(declinedKey, declined ? 1 : 0);
}

bool SocialAuth::IsSocialPlatformAuthenticated() const {
  return SocialAuthSuccessful && GamesPlatform::Authenticated();
}

std::string SocialAuth::SocialPlatformId() const {
  return GamesPlatform::UserId();
}

std::string SocialAuth::SocialPlatformUsername() const {
  return IsSocialPlatformAuthenticated() ? GamesPlatform::UserName() : "";
}

void SocialAuth::TriggerSocialPlatformAuth(SocialAuthCallback authCallback) {
  LoggingManager::Log("+++++ Social Platform Auth (" + std::string(GamesPlatform::Name()) +
                      ") id:" + NetworkManager::Masked(SocialPlatformId()) + " +++++");
  _socialAuthCallback = std::move(authCallback);
  HasPendingSocialAuth = true;
  if (HasUserDecidedToDeclineSocialAuth()) return PerformSocialAuth(false);

  if (!HasAuthedThisSession || SocialAuthSuccessful) {
    _socialAuthTimerTask = _network._app->AddTask({this, &SocialAuth::StatTrackSocialAuthTime},
                                                  socialAuthTrackingInterval, true);
    if (!std::exchange(_hasActivatedGooglePlay, true)) {
#ifndef NDEBUG
      GamesPlatform::SetDebugLog(true);
#endif
      GamesPlatform::Activate();
    }
    GamesPlatform::Authenticate({this, &SocialAuth::AuthenticateCallback});
    HasAuthedThisSession = true;
    return;
  }
  // It failed before, so the game goes on without it, and learns later if the player is signed in after all.
  PerformSocialAuth(false);
  if (!HasUserDecidedToIgnoreSocialAuth)
    GamesPlatform::Authenticate({this, &SocialAuth::RespondToSubsequentSocialAuth});
}

void SocialAuth::ForgetSocialAuth() {
  HasAuthedThisSession = false;
  SocialAuthSuccessful = false;
}

void SocialAuth::ReTriggerFreshPlatformSocialAuth(SocialAuthCallback authCallback) {
  ForgetSocialAuth();
  SetHasUserDecidedToDeclineSocialAuth(false);
  TriggerSocialPlatformAuth(std::move(authCallback));
}

void SocialAuth::ReLaunchWithSocialAuth() {
  ForgetSocialAuth();
  SetHasUserDecidedToDeclineSocialAuth(false);
  _network._app->Relaunch();
}

void SocialAuth::SignOutOfSocialAuth() {
  SetHasUserDecidedToDeclineSocialAuth(IsSocialPlatformAuthenticated());
  GamesPlatform::SignOut();
  ForgetSocialAuth();
  _network._app->Relaunch();
}

void SocialAuth::AuthenticateCallback(bool success) {
  if (!success && _loginFailureCallback)
    return _loginFailureCallback(Action<bool>(this, &SocialAuth::RetryAuthenticationCallback));
  PerformSocialAuth(success);
}

void SocialAuth::RetryAuthenticationCallback(bool retry) {
  if (retry) return GamesPlatform::Authenticate({this, &SocialAuth::AuthenticateCallback});
  HasUserDecidedToIgnoreSocialAuth = true;
  PerformSocialAuth(false);
}

void SocialAuth::PerformSocialAuth(bool success) {
  CancelSocialAuthTracking();
  if (!std::exchange(HasPendingSocialAuth, false)) return RespondToSubsequentSocialAuth(success);
  SocialAuthSuccessful = success;
  SetHasUserDecidedToDeclineSocialAuth(!success);

  const std::string id = SocialPlatformId();
  LoggingManager::Log(std::string("Social Platform Auth ") + (success ? "success" : "failed") + "   User " +
                      NetworkManager::Masked(id) + " - " + SocialPlatformUsername());
  if (_currentSocialPlatformId.empty())
    _currentSocialPlatformId = id;
  else if (_currentSocialPlatformId == id && _network.Engine().IsAuthenticated())
    return FinishSocialAuth(success, NimbralHTTPCode::OK, {});

  if (!success || id.empty() || _network.OfflineMode()) {
    LoggingManager::Log("TriggerSocialPlatformAuth Authentication failed");
    const auto loggedIn = [this](NimbralHTTPCode code, const std::string& error, const Json::Value& reply) {
      LoggingManager::Log("--- Login " + TextOf(code) + ": " +
                          Json::Writer::Write(NetworkManager::WithoutSecrets(reply)) + error + " ---");
      FinishSocialAuth(false, code, reply);
      _network.CheckForAccountIdChange();
    };
    return _network.Login({this, loggedIn});
  }
  const auto authenticated = [this](const Json::Value& reply) {
    LoggingManager::Log("TriggerSocialPlatformAuth MultiDeviceAuth resp: " + reply["code"].Text());
    FinishSocialAuth(true, NimbralHTTPCode::OK, reply);
    _network.CheckForAccountIdChange();
  };
  _network.Engine().Auth(NimbralAuthType::GooglePlay, _network.Engine().Identity().UUID, id,
                         {this, authenticated}, {this, &SocialAuth::OnSocialAccountError});
}

void SocialAuth::OnSocialAccountError(NimbralHTTPCode code, const Json::Value& reply) {
  LoggingManager::LogWarning("TriggerSocialPlatformAuth MultiDeviceAuth err: " +
                             Json::Writer::Write(NetworkManager::WithoutSecrets(reply), false));
  if (code == NimbralHTTPCode::PRECONDITION_FAILED) {
    const auto told = [this, code, reply] { FinishSocialAuth(false, code, reply); };
    return _network.TakeOverConflictAccount(reply["message"]["data"], reply, {this, told});
  }
  // In these two cases, a pop-up takes over.
  if (code == NimbralHTTPCode::UNAUTHORIZED) return _network.HandleSimultaneousAccountAccess(reply["result"]);
  if (code == NimbralHTTPCode::UNKNOWN) return _network.HandleReachabilityChange(false);
  FinishSocialAuth(false, code, reply);
}

void SocialAuth::FinishSocialAuth(bool success, NimbralHTTPCode code, const Json::Value& reply) {
  std::exchange(_socialAuthCallback, {})(success, code, reply);
}

void SocialAuth::RespondToSubsequentSocialAuth(bool success) {
  if (success == SocialAuthSuccessful) return;
  SocialAuthSuccessful = SocialAuthSuccessful || success;
  _network._accountIdChangeCallbacks();
}

void SocialAuth::StatTrackSocialAuthTime() {
  _socialAuthSecondsInFlight += socialAuthTrackingInterval;
  socialAuthTrackingCallbacks(_socialAuthSecondsInFlight);
  if (_socialAuthSecondsInFlight < socialAuthPanicPopupTimeout) return;
  if (!std::exchange(_hasShownSocialAuthTimeout, true)) socialAuthTimeoutCallback();
}

void SocialAuth::CancelSocialAuthTracking() {
  if (_socialAuthTimerTask != -1) _network._app->CancelTask(std::exchange(_socialAuthTimerTask, -1));
  socialAuthContinuedCallback();
}
