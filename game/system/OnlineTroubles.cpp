#include "game/system/OnlineTroubles.h"

#include "engine/device/Preferences.h"
#include "game/cellar/BattleWords.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/profile/Profile.h"
#include "game/system/account/AccountConflictController.h"
#include "game/system/services/KTPlayManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "json/Writer.h"

static const Managed<OnlineTroubles> managed({.setUp = &OnlineTroubles::Setup,
                                              .tearDown = &OnlineTroubles::Teardown});

OnlineTroubles& OstrelApp::GetOnlineTroubles() const {
  return managed.Of(*this);
}

namespace {

// With a token, somebody else could play for the player.
std::string WithoutTokens(const Json::Value& profiles) {
  const Json::Value shown = Json::Factory::Clone(profiles);
  for (const Json::Value profile : shown.Elements()) profile.Remove("token");
  return Json::Writer::Write(shown, false);
}

}  // namespace

void OnlineTroubles::Setup() {
  NetworkManager& network = App().GetNetworkManager();
  network.AddReachabilityChangedCallback({this, &OnlineTroubles::OnConnectivityStateChanged});
  network.AddMultiDeviceAccountConflictCallback({this, &OnlineTroubles::OnMultiDeviceAccountConflict});
  network.AddSimultaneousAccountAccessCallback({this, &OnlineTroubles::OnSimultaneousAccountAccess});
  network.AddAccountIdChangeCallback({this, &OnlineTroubles::OnAccountIdChanged});
  network.AddGenericErrorCallback({this, &OnlineTroubles::OnGenericSDKError});
  network.Social().SetLoginFailureCallback({this, &OnlineTroubles::OnAndroidLoginFailed});
  network.Social().socialAuthTimeoutCallback = {this, &OnlineTroubles::OnSocialAuthTimeout};
  network.Social().socialAuthContinuedCallback = {this, &OnlineTroubles::OnSocialAuthContinued};
}

void OnlineTroubles::Teardown() {
  NetworkManager& network = App().GetNetworkManager();
  network.RemoveReachabilityChangedCallback({this, &OnlineTroubles::OnConnectivityStateChanged});
  network.RemoveMultiDeviceAccountConflictCallback({this, &OnlineTroubles::OnMultiDeviceAccountConflict});
  network.RemoveSimultaneousAccountAccessCallback({this, &OnlineTroubles::OnSimultaneousAccountAccess});
  network.RemoveAccountIdChangeCallback({this, &OnlineTroubles::OnAccountIdChanged});
  network.RemoveGenericErrorCallback({this, &OnlineTroubles::OnGenericSDKError});
  _socialAuthTimeoutPopup = 0;
  _onMultiDeviceResolve = nullptr;
}

// --- the connection

void OnlineTroubles::OnConnectivityStateChanged(bool connected) {
  if (!connected) ShowReconnectDialog();
}

void OnlineTroubles::ShowReconnectDialog() {
  App().OnNetworkBlockingConnectionsChanged(0);
  const LocalizationManager& texts = App().GetLocalizationManager();
  _reconnectPopup = SystemPopups::Queue({.title = texts.T("tf_retry_error_title"),
                                         .body = texts.T("tf_connection_lost"),
                                         .okButton = texts.T("tf_retry_error_button"),
                                         .onClosed = {this, &OnlineTroubles::RetryConnection},
                                         .xButton = false,
                                         .importance = PopupImportance::Error});
}

bool OnlineTroubles::IsAskingToReconnect() const {
  return SystemPopups::IsOpen(_reconnectPopup);
}

bool OnlineTroubles::IsSentAgain(const Json::Value& error) const {
  return error.IsNull() && IsAskingToReconnect();
}

void OnlineTroubles::RetryConnection() {
  App().GetNetworkManager().RetryLostTransactions();
}

void OnlineTroubles::OnGenericSDKError(NimbralHTTPCode statusCode, const std::string& error) {
  if (!SDKErrorListenerOverride.IsEmpty()) return SDKErrorListenerOverride(statusCode, error);
  LoggingManager::LogWarning("SDK Error: " + TextOf(statusCode) + ", error: " + error);
  // A lost connection already has its pop-up, and needs no restart.
  if (statusCode == NimbralHTTPCode::UNKNOWN && IsAskingToReconnect()) return;
  App().GetUIManager().QueueDismissAllFromLayer(UILayerEnums::BusyConnectionLayer);
  App().ShowOOSPopup();
}

// --- accounts

void OnlineTroubles::OnAccountIdChanged() {
  LoggingManager::LogWarning("Account ID Changed, relaunching!");
  App().Relaunch();
}

void OnlineTroubles::OnMultiDeviceAccountConflict(Json::Value result) {
  LoggingManager::LogWarning("OnMultiDeviceConflict: " + WithoutTokens(result));
  _onMultiDeviceResolve = nullptr;
  if (App().GetProfile().Ready) return App().Relaunch();  // the player can choose after the restart
  const Json::Value remote = result[0], local = result[1];
  AccountConflictController::ShowPopup(
      AccountConflictController::AuthTypeGooglePlay, local["profileData"]["cachedData"],
      remote["profileData"]["cachedData"], {this, [this, local] { PlayOnAs(local, false); }},
      {this, [this, remote] { PlayOnAs(remote, true); }});
  App().EnterStalledFlow();
}

// Players who keep this device's game stay signed out of the games platform, which has the other account.
void OnlineTroubles::PlayOnAs(const Json::Value& account, bool signedIn) {
  TriggerMultiDeviceResolve();
  NetworkManager& network = App().GetNetworkManager();
  network.Social().SocialAuthSuccessful = signedIn;
  network.Social().HasUserDecidedToIgnoreSocialAuth = !signedIn;
  SocialAuth::SetHasUserDecidedToDeclineSocialAuth(!signedIn);
  ResolveDeviceConflictUsingNewUser(account["userKey"].Text(), account["token"].Text());
}

void OnlineTroubles::ResolveDeviceConflictUsingNewUser(std::string accountId, std::string authToken) {
  // Set the account after the restart has cleared it, but before the game logs in again.
  App().Relaunch();
  App().Update();
  NimbralIdentity& identity = App().GetNimbralNet().TransactionEngine().Identity();
  if (accountId == identity.AccountId) return;
  identity.AccountId = std::move(accountId);
  identity.AuthToken = std::move(authToken);
}

void OnlineTroubles::OnSimultaneousAccountAccess(Json::Value) {
  App().GetEventManager().TriggerEvent(BattleWords::CombatCancelEventName);
  App().GetKTPlayManager().HideKTPlayWindow();
  App().GetNetworkManager().PurgeBlockingTransactions();
  const LocalizationManager& texts = App().GetLocalizationManager();
  SystemPopups::Queue({.title = texts.T("tf_simultaneous_account_access_title"),
                       .body = texts.T("tf_simultaneous_account_access_body"),
                       .okButton = texts.T("tf_oos_button"),
                       .onClosed = {&App(), &BaseApp::Relaunch},
                       .xButton = false,
                       .importance = PopupImportance::Important});
  App().EnterStalledFlow();
}

// --- signing in with the games platform

void OnlineTroubles::OnAndroidLoginFailed(Action<bool> retryAuthentication) {
  const LocalizationManager& texts = App().GetLocalizationManager();
  const std::string name = Preferences::GetString("Social.localUser.userName");
  SystemPopups::Queue({.title = texts.T("tf_social_auth_retry_title"),
                       .body = name.empty()
                                   ? texts.T("tf_social_auth_retry_body")
                                   : texts.T("tf_social_auth_retry_previous_success", {{"name", name}}),
                       .okButton = texts.T("tf_social_auth_retry_retry"),
                       .cancelButton = texts.T("tf_social_auth_retry_continue"),
                       .onOk = [retryAuthentication] { retryAuthentication(true); },
                       .onCancel = [retryAuthentication] { retryAuthentication(false); },
                       .xButton = false,
                       .importance = PopupImportance::Alert});
}

void OnlineTroubles::OnSocialAuthTimeout() {
  const LocalizationManager& texts = App().GetLocalizationManager();
  const Action<> goOnWithout(this, [] {
    App().GetNetworkManager().Social().HasUserDecidedToIgnoreSocialAuth = true;
    App().Relaunch();
  });
  _socialAuthTimeoutPopup = SystemPopups::Queue({.title = texts.T("tf_social_auth_timeout_title"),
                                                 .body = texts.T("tf_social_auth_timeout_body"),
                                                 .okButton = texts.T("tf_social_auth_timeout_wait"),
                                                 .cancelButton = texts.T("tf_social_auth_timeout_continue"),
                                                 .onCancel = goOnWithout,
                                                 .xButton = false,
                                                 .importance = PopupImportance::Alert});
}

void OnlineTroubles::OnSocialAuthContinued() {
  SystemPopups::Cancel(std::exchange(_socialAuthTimeoutPopup, 0));
}
