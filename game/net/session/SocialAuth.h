#pragma once

#include "engine/base/HandlerList.h"
#include "game/net/client/NimbralTransactionEngine.h"

class NetworkManager;

// Signs the player in to the games platform, and then the game's account with it. Part of NetworkManager.
class SocialAuth final : public Tracked {
 public:
  using SocialAuthCallback = Action<bool, NimbralHTTPCode, Json::Value>;

  explicit SocialAuth(NetworkManager& network) : _network(network) {}
  void Teardown();

  void TriggerSocialPlatformAuth(SocialAuthCallback authCallback);
  void ReTriggerFreshPlatformSocialAuth(SocialAuthCallback authCallback);
  void ReLaunchWithSocialAuth();
  void SignOutOfSocialAuth();
  void SetSocialPlatformAuthCallback(SocialAuthCallback callback) {
    _socialAuthCallback = std::move(callback);
  }
  // Asks the player whether to repeat a failed sign-in, and passes on the answer.
  void SetLoginFailureCallback(Action<Action<bool>> callback) { _loginFailureCallback = std::move(callback); }

  bool IsSocialPlatformAuthenticated() const;
  std::string SocialPlatformId() const;
  std::string SocialPlatformUsername() const;

  HandlerList<int32_t> socialAuthTrackingCallbacks;  // seconds so far, every 5 seconds
  Action<> socialAuthTimeoutCallback;                // called once if it takes a long time
  Action<> socialAuthContinuedCallback;              // called when that is over

  bool SocialAuthSuccessful = false;
  bool HasUserDecidedToIgnoreSocialAuth = false;    // until the program ends
  static bool HasUserDecidedToDeclineSocialAuth();  // permanently
  static void SetHasUserDecidedToDeclineSocialAuth(bool declined);
  static inline bool HasAuthedThisSession = false;
  static inline bool HasPendingSocialAuth = false;

 private:
  void ForgetSocialAuth();
  void AuthenticateCallback(bool success);
  void RetryAuthenticationCallback(bool retry);
  void PerformSocialAuth(bool success);
  void RespondToSubsequentSocialAuth(bool success);
  void OnSocialAccountError(NimbralHTTPCode code, const Json::Value& reply);
  void FinishSocialAuth(bool success, NimbralHTTPCode code, const Json::Value& reply);
  void StatTrackSocialAuthTime();
  void CancelSocialAuthTracking();

  NetworkManager& _network;
  std::string _currentSocialPlatformId;  // the first one in this run
  SocialAuthCallback _socialAuthCallback;
  Action<Action<bool>> _loginFailureCallback;
  int32_t _socialAuthSecondsInFlight = 0;
  int32_t _socialAuthTimerTask = -1;
  bool _hasShownSocialAuthTimeout = false;
  bool _hasActivatedGooglePlay = false;
};
