// The ways from the hub to the features, by button and by link, and the way back.
#include "game/app/LoggingManager.h"
#include "game/app/OstrelApp.h"
#include "game/app/services/LocalizationManager.h"
#include "game/common/Helpers.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/SkyholmUIController.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"

namespace {

constexpr const char* arenaRoom = "MapTerminalRoom";

std::string FirstValue(const URLHandler::Arguments& query, std::string_view key) {
  const auto pair = std::ranges::find(query, key, &URLHandler::Arguments::value_type::first);
  return pair == query.end() ? "" : pair->second.value_or("");
}

}  // namespace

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
  const std::string room = FirstValue(query, "room");
  if (room == "loginbonuses")
    return SkyholmUIController::SayNotYet("hub_login_bonuses");  // later: LoginBonuses::Show
  if (room == "options") return OpenOptions(query);
  if (room == "heroes") return OpenHeroes();
  if (room == "superteam") return OpenSuperteams();
  if (room == "store") return OpenStore();  // later: on the link's "tab" or "product"
  LoggingManager::Log("SkyholmState: URL not handle " + room);
}

void SkyholmState::OpenHeroes() {
  SkyholmUIController::SayNotYet("tf_heroesButton");  // later: HeroLibraryHub::Show
}

void SkyholmState::OpenSuperteams() {
  SkyholmUIController::SayNotYet("tf_teamsButton");  // later: SuperteamUI2Controller::Show
}

void SkyholmState::OpenStore() {
  SkyholmUIController::SayNotYet("tf_storeButton");  // later: StoreHub::Show, with a StoreProductType
}

void SkyholmState::OpenOptions(const URLHandler::Arguments&) {
  SkyholmUIController::SayNotYet("hub_options");  // later: OptionsUIController::Show
}

void SkyholmState::OpenNews() {
  LoggingManager::LogError("News system is no longer supported");
}

void SkyholmState::OpenAlliance() {
  // later: AllianceHub or NotInAllianceHub, by AllianceController::GetUserData
  if (IsReadyForAlliances()) SkyholmUIController::SayNotYet("tf_allianceButton");
}

void SkyholmState::OpenAllianceMission() {
  // later: AllianceMissionHub, or the hint to join an alliance
  if (IsReadyForAlliances()) SkyholmUIController::SayNotYet("tf_allianceButton");
}

// Who is not is told so.
bool SkyholmState::IsReadyForAlliances() {
  const int32_t level = App().GetAllianceConfigManager().allianceCreationMinimumLevelReq;
  if (App().GetProfile().ProfileData().Level >= level) return true;
  const LocalizationManager& texts = App().GetLocalizationManager();
  Helpers::QueueBasicPopup(
      texts.T("tf_alliance_create_does_not_meet_req_title"),
      texts.T("tf_alliance_create_does_not_meet_req", {{"level", std::to_string(level)}}),
      texts.T("tf_okay"));
  return false;
}

void SkyholmState::OpenPvP() {
  const Ref<SkyholmRoom> room = GetRoom(arenaRoom);
  if (!room) return;
  if (room->IsActivated()) return SkyholmUIController::SayNotYet("hub_tournament");  // later: PvpHub::Show
  const LocalizationManager& texts = App().GetLocalizationManager();
  const std::string level = std::to_string(room->PlayerLevelRequirement());
  GenericConfirmController::ShowPopup(texts.T("tf_pvp_lock_title"),
                                      texts.T("tf_pvp_lock_desc", {{"level", level}}),
                                      &PopupManager::ClosePopup, texts.T("tf_continue"), {}, "", true,
                                      UILayerEnums::ConfirmationLayer, false);
}
