#pragma once

#include "game/net/session/NetworkManager.h"

// What the online services report and no feature handles: a lost connection, an account that is in use
// elsewhere, a sign-in that fails or takes too long. Each is told in a pop-up that offers a way on.
class OnlineTroubles : public Tracked {
 public:
  void Setup();  // hears of everything from the network manager
  void Teardown();

  // Whoever is in the list takes over all generic errors: they are told nowhere else.
  HandlerList<NimbralHTTPCode, const std::string&> SDKErrorListenerOverride;

  void ShowReconnectDialog();
  bool IsAskingToReconnect() const;  // what got no answer is sent again when the player closes it
  bool IsSentAgain(const Json::Value& error) const;  // whoever asked still gets the reply
  void RetryConnection();

  // Runs once, when the player has chosen between two accounts that both want this device.
  void SetMultiDeviceResolveCallback(Action<> callback) { _onMultiDeviceResolve = std::move(callback); }
  void TriggerMultiDeviceResolve() { std::exchange(_onMultiDeviceResolve, nullptr)(); }
  // Restarts at once, as that account.
  void ResolveDeviceConflictUsingNewUser(std::string accountId, std::string authToken);

 private:
  void OnConnectivityStateChanged(bool connected);
  void OnAccountIdChanged();
  void OnMultiDeviceAccountConflict(Json::Value result);
  void OnSimultaneousAccountAccess(Json::Value result);
  void OnGenericSDKError(NimbralHTTPCode statusCode, const std::string& error);
  void OnAndroidLoginFailed(Action<bool> retryAuthentication);
  void OnSocialAuthTimeout();
  void OnSocialAuthContinued();
  void PlayOnAs(const Json::Value& account, bool signedIn);

  Action<> _onMultiDeviceResolve;
  int32_t _reconnectPopup = 0, _socialAuthTimeoutPopup = 0;
};
