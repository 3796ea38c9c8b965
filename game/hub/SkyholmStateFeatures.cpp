// The ways from the hub to the features, by button and by link, and the way back.
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/TendrilManager.h"

void SkyholmState::ReturnToSkyholmUI() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  const Ref<SkyholmState> hub = Current();
  if (!hub) return app->SwitchToState(std::string(StateKey));

  UIManager& ui = app->GetUIManager();
  const std::string from = ui.GetTendrilManager().CurrentTendrilCollectionId().value_or("");
  const Action<> exitRoom(hub.Get(), [hub] {
    if (hub->_activeRoom) hub->_activeRoom->RoomExited(nullptr);
  });
  FlowHelpers::CreateReturnToSkyholmChain(ui, "Return to Skyholm from " + from,
                                          FlowHelpers::Transition::FadeOutInViaBlack)
      ->ThenRunFunctions({exitRoom})
      .Commit();
}

void SkyholmState::GoToUI(const std::string& uiKey, const std::any& uiParam, bool attemptUIHistoryRollback,
                          Action<> onComplete) {
  FlowHelpers::CreateGoToUiChain(App().GetUIManager(), "SkyholmState - Go to UI " + uiKey, uiKey, uiParam,
                                 attemptUIHistoryRollback, std::move(onComplete), true)
      ->Commit();
}

// "vorsk://skyholm?room=heroes"
void SkyholmState::HandleURL(const std::string&, const URLHandler::Arguments& query, bool& shouldSwallowURL) {
  shouldSwallowURL = true;
  const std::string door = URLHandler::FirstValue(query, "room");
  if (!SkyholmDoor::TakesLinks(door)) return LoggingManager::Log("SkyholmState: URL not handle " + door);

  const Ref<SkyholmRoom> room = GetRoom(SkyholmDoor::RoomBehind(door, query));
  const auto enter = [door, query] { SkyholmDoor::Open(door, query); };
  room ? room->LetIn(enter) : enter();
}

void SkyholmState::OpenHeroes() {
  SkyholmDoor::Open("heroes");
}

void SkyholmState::OpenSuperteams() {
  SkyholmDoor::Open("superteam");
}

void SkyholmState::OpenStore(const URLHandler::Arguments& arguments) {
  SkyholmDoor::Open("store", arguments);
}

void SkyholmState::OpenOptions(const URLHandler::Arguments& arguments) {
  SkyholmDoor::Open("options", arguments);
}

void SkyholmState::OpenNews() {
  LoggingManager::LogError("News system is no longer supported");
}

void SkyholmState::OpenAlliance() {
  if (IsReadyForAlliances()) SkyholmDoor::Open("alliance");
}

void SkyholmState::OpenAllianceMission() {
  if (IsReadyForAlliances()) SkyholmDoor::Open("allianceMissions");
}

// If not, this also tells the player why.
bool SkyholmState::IsReadyForAlliances() {
  const int32_t level = App().GetAllianceConfigManager().allianceCreationMinimumLevelReq;
  if (App().GetProfile().ProfileData().Level >= level) return true;
  Helpers::QueueBasicPopup(T("tf_alliance_create_does_not_meet_req_title"),
                           T("tf_alliance_create_does_not_meet_req", {{"level", std::to_string(level)}}),
                           T("tf_okay"));
  return false;
}

void SkyholmState::OpenPvP(const URLHandler::Arguments& arguments) {
  const Ref<SkyholmRoom> room = GetRoom(SkyholmDoor::RoomBehind("arena", arguments));
  if (!room) return;
  if (room->IsActivated()) return SkyholmDoor::Open("arena", arguments);
  const std::string level = std::to_string(room->PlayerLevelRequirement());
  GenericConfirmController::ShowPopup({.title = T("tf_pvp_lock_title"),
                                       .body = T("tf_pvp_lock_desc", {{"level", level}}),
                                       .okButton = T("tf_continue"),
                                       .hasCancelButton = false});
}
