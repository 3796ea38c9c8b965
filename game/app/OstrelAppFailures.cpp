// Failures that no feature handles. Each is shown to the player in a pop-up that offers a way out.
#include "engine/base/Clock.h"
#include "engine/device/Device.h"
#include "engine/objects/World.h"
#include "game/analytics/TrackingManager.h"
#include "game/app/phases/PhaseAfterUserInit.h"
#include "game/app/phases/PhaseStall.h"
#include "game/battle/CombatSummaryState.h"
#include "game/battle/TurnBasedCombatState.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/system/SystemStates.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/popups/SystemPopups.h"

namespace {

constexpr double secondsBetweenDiskChecks = 5;
constexpr int64_t megabyte = 1048576;

}  // namespace

std::string OstrelApp::T(const std::string& textId) const {
  return GetLocalizationManager().T(textId);
}

void OstrelApp::OnPhaseFailed() {
  const Action<> relaunch(this, &BaseApp::Relaunch);
  const auto leadsOut = [&](const SystemPopups::Popup& popup) { return popup.request.onClosed == relaunch; };
  if (_hasFoundInsufficientSpace || std::ranges::any_of(SystemPopups::Open(), leadsOut))
    return;  // the player knows why, and has a better way out
  SystemPopups::Queue({.title = T("tf_retry_error_title"),
                       .body = T("tf_oos_description"),
                       .okButton = T("tf_retry_error_button"),
                       .onClosed = relaunch});
}

void OstrelApp::HandleLoadingError(const std::string& error) {
  LoggingManager::Log("-------> " + (error.empty() ? "n/a" : error));
  const bool offline = error == "The Internet connection appears to be offline.";
  SystemPopups::Queue({.title = T("tf_no_connection_title"),
                       .body = T(offline ? "tf_no_connection_wireless" : "tf_no_connection_body"),
                       .okButton = T("tf_retry_error_button"),
                       .onClosed = {this, &BaseApp::Relaunch}});
}

int32_t OstrelApp::ShowOOSPopup() {
  return SystemPopups::Queue({.title = T("tf_oos_title"),
                              .body = T("tf_oos_description"),
                              .okButton = T("tf_oos_button"),
                              .onClosed = {this, &BaseApp::Relaunch},
                              .showUserID = true});
}

void OstrelApp::AssetSystemPanic(const std::string&) {
  GetEventManager().TriggerEvent(BattleWords::CombatCancelEventName);  // heroes may still be loading
  EnterStalledFlow();
  SystemPopups::Queue({.title = T("tf_asset_system_panic_title"),
                       .body = T("tf_asset_system_panic_body"),
                       .okButton = T("tf_oos_button"),
                       .onClosed = {this, &BaseApp::Relaunch},
                       .importance = PopupImportance::Important});
}

void OstrelApp::WarnOfLittleMemory() {
  GenericConfirmController::ShowPopup({.title = T("tf_android_low_memory_title"),
                                       .body = T("tf_android_low_memory_body"),
                                       .okButton = T("tf_android_quit_ok_button"),
                                       .onOk = [](PopupBehaviour&) { World::Quit(); },
                                       .cancelButton = T("tf_continue"),
                                       .onCancel = [](PopupBehaviour& popup) { popup.Close(); },
                                       .hasXButton = false,
                                       .layer = UILayerEnums::AndroidDialogLayer,
                                       .importance = PopupImportance::Important});
}

void OstrelApp::EnterStalledFlow() {
  SwitchToState(std::string(StallState::StateKey), {}, true);
}

void OstrelApp::PopToStalledPhase() {
  PopToPhase<PhaseAfterUserInit>();
  PushPhase(std::make_unique<PhaseStall>());
}

int64_t OstrelApp::GetFreeDiskSpace() {
  return Device::FreeSpace();
}

// This does not interrupt a battle or the rewards after it: all they need is already on the device. The disk
// is checked again on the way home.
bool OstrelApp::CheckFreeDiskSpace() {
  const Ref<IGameState> state = GetGameStateManager().GetCurrentState();
  const std::string name = state ? state->Name() : "";
  if (name == TurnBasedCombatState::StateKey || name == CombatSummaryState::StateKey) return true;
  if (_hasFoundInsufficientSpace) return false;
  if (Clock::Time() - _lastCheckedDiskAt <= secondsBetweenDiskChecks) return true;
  _lastCheckedDiskAt = Clock::Time();
  const int64_t needed = GetGlobalConfig().freeDiskStorageError;
  if (GetFreeDiskSpace() >= needed) return true;

  TrackingManager::Current().TrackInsufficientDiskSpace(GetFreeDiskSpace() / megabyte);
  _hasFoundInsufficientSpace = true;
  EnterStalledFlow();
  SystemPopups::Queue({.title = T("tf_insuff_disk_space_title"),
                       .body = GetLocalizationManager().T("tf_insuff_disk_space_body",
                                                          {{"free_mb", std::to_string(needed / megabyte)}}),
                       .okButton = T("tf_android_quit_ok_button"),
                       .onClosed = &World::Quit,
                       .importance = PopupImportance::Important});
  return false;
}
