#pragma once

#include "game/net/session/NetworkManager.h"

class OstrelApp;

// What the online services report and no feature handles: a lost connection, an account that is in use
// elsewhere, a sign-in that fails or takes too long. Each is told in a pop-up that offers a way on.
class OnlineTroubles : public Tracked {
 public:
  using SDKErrorListener = Action<NimbralHTTPCode, const std::string&>;

  explicit OnlineTroubles(OstrelApp& app) : _app(app) {}
  void Setup();  // hears of everything from the network manager
  void Teardown();

  // Whoever is in the list takes over all generic errors: they are told nowhere else.
  HandlerList<NimbralHTTPCode, const std::string&> SDKErrorListenerOverride;

  // Two accounts want this device: the player decides which one stays. Both restart the application.
  void SetMultiDeviceResolveCallback(Action<> callback) { _onMultiDeviceResolve = std::move(callback); }
  void KeepLocalProfile(const Json::Value& localProfile);
  void TakeRemoteProfile(const Json::Value& remoteProfile);

 private:
  void OnConnectivityStateChanged(bool connected);
  void RetryConnection();
  void OnAccountIdChanged();
  void OnMultiDeviceAccountConflict(Json::Value result);
  void OnSimultaneousAccountAccess(Json::Value result);
  void OnGenericSDKError(NimbralHTTPCode statusCode, const std::string& error);
  void OnAndroidLoginFailed(Action<bool> retryAuthentication);
  void OnSocialAuthTimeout();
  void OnSocialAuthContinued();
  void ResolveDeviceConflictUsingNewUser(const Json::Value& profile);

  OstrelApp& _app;
  Action<> _onMultiDeviceResolve;
  int32_t _socialAuthTimeoutPopup = 0;
};
