#pragma once

#include "game/net/session/NetworkManager.h"

// Handles problems with the online services that no feature handles: a lost connection, an account that is in
// use elsewhere, or a sign-in that fails or takes too long. Each opens a pop-up that offers a solution.
class OnlineTroubles : public Tracked {
 public:
  void Setup();  // registers for all problems with the network manager
  void Teardown();

  // If this list is not empty, it gets all generic errors, and no pop-up appears for them.
  HandlerList<NimbralHTTPCode, const std::string&> SDKErrorListenerOverride;

  void ShowReconnectDialog();
  bool IsAskingToReconnect() const;                  // closing that pop-up repeats all unanswered requests
  bool IsSentAgain(const Json::Value& error) const;  // if true, the sender still gets a reply
  void RetryConnection();

  // Runs once, after the player has chosen between two accounts that are both linked to this device.
  void SetMultiDeviceResolveCallback(Action<> callback) { _onMultiDeviceResolve = std::move(callback); }
  void TriggerMultiDeviceResolve() { std::exchange(_onMultiDeviceResolve, nullptr)(); }
  // Restarts the game at once with that account.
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
