// What the buttons of the hub's screen do, and what the screen asks the player by itself.
#include "engine/objects/World.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/analytics/TrackingManager.h"
#include "game/battle/TurnBasedCombatState.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ChatConfigManager.h"
#include "game/events/EventSeenTracking.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/screen/SkyholmUIController.h"
#include "game/inbox/letters/InboxManager.h"
#include "game/inbox/letters/InboxUIHub.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/InboxMessage.h"
#include "game/profile/Profile.h"
#include "game/store/SpecialOfferUIController.h"
#include "game/system/services/KTPlayManager.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

std::string quitDialogPopupGuid;  // while it is open

}  // namespace

void SkyholmUIController::DescribeActions(Type<SkyholmUIController>& type) {
  type.Operation("OnHeroesClick", &SkyholmUIController::OnHeroesClick);
  type.Operation("OnSuperteamClick", &SkyholmUIController::OnSuperteamClick);
  type.Operation("OnShopClick", &SkyholmUIController::OnShopClick);
  type.Operation("OnChatClick", &SkyholmUIController::OnChatClick);
  type.Operation("OnAllianceClick", &SkyholmUIController::OnAllianceClick);
  type.Operation("OnAllianceMissionClick", &SkyholmUIController::OnAllianceMissionClick);
  type.Operation("OnPvPTop100Click", &SkyholmUIController::OnPvPTop100Click);
  type.Operation("OnSpecialOfferClick", &SkyholmUIController::OnSpecialOfferClick);
  type.Operation("OnNewsClick", &SkyholmUIController::OnNewsClick);
  type.Operation("OnOptionsClick", &SkyholmUIController::OnOptionsClick);
  type.Operation("OnUserNameClick", &SkyholmUIController::OnUserNameClick);
  type.Operation("OnHomeButton", &SkyholmUIController::OnHomeButton);
  type.Operation("OnPressKTPlay", &SkyholmUIController::OnPressKTPlay);
}

// --- buttons

void SkyholmUIController::OnHeroesClick() {
  const Ref<SkyholmState> hub = SkyholmState::Current();
  if (!hub) return;
  TrackingManager::Current().TrackUINavigationEntered("game", "heroes");
  hub->OpenHeroes();
}

void SkyholmUIController::OnSuperteamClick() {
  const Ref<SkyholmState> hub = SkyholmState::Current();
  if (!hub) return;
  TrackingManager::Current().TrackUINavigationEntered("game", "superteam");
  hub->OpenSuperteams();
}

void SkyholmUIController::OnShopClick() {
  const Ref<SkyholmState> hub = SkyholmState::Current();
  if (!hub) return;
  TrackingManager::Current().TrackUINavigationEntered("game", "store");
  hub->OpenStore();
}

void SkyholmUIController::OnAllianceClick() {
  if (const Ref<SkyholmState> hub = SkyholmState::Current()) hub->OpenAlliance();
}

void SkyholmUIController::OnAllianceMissionClick() {
  if (const Ref<SkyholmState> hub = SkyholmState::Current()) hub->OpenAllianceMission();
}

void SkyholmUIController::OnNewsClick() {
  if (const Ref<SkyholmState> hub = SkyholmState::Current()) hub->OpenNews();
}

void SkyholmUIController::OnOptionsClick() {
  if (const Ref<SkyholmState> hub = SkyholmState::Current()) hub->OpenOptions();
}

void SkyholmUIController::OnPvPTop100Click() {
  const Ref<SkyholmState> hub = SkyholmState::Current();
  if (!hub) return;
  App().GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName, "Teleporter");
  if (!_firstEventScheduleInfo) return hub->OpenPvP();
  hub->OpenPvP({{"event", _firstEventScheduleInfo->OwningScheduleId}});
  EventSeenTracking::MarkEventSeen(App().GetOptionsManager(), *_firstEventScheduleInfo);
}

void SkyholmUIController::OnSpecialOfferClick() {
  SpecialOfferUIController::Show(PopupImportance::Normal);
}

void SkyholmUIController::OnChatClick() {
  if (App().GetChatConfigManager().Settings().ChatEnabled) return SkyholmDoor::Open("chat");
  const auto goToOptions = [this](PopupBehaviour& popup) {
    popup.Close();
    OnOptionsClick();
  };
  GenericConfirmController::ShowPopup({.title = T("tf_chat_disable_title"),
                                       .body = T("tf_chat_disable_description"),
                                       .okButton = T("tf_chat_disable_gosettingbutton"),
                                       .onOk = {this, goToOptions},
                                       .cancelButton = T("tf_chat_disable_okay"),
                                       .onCancel = &PopupManager::ClosePopup,
                                       .hasXButton = false,
                                       .layer = UILayerEnums::DefaultPopupLayer});
}

void SkyholmUIController::OnUserNameClick() {
  if (_performingSocialAuth || App().GetNetworkManager().Social().IsSocialPlatformAuthenticated()) return;
  _performingSocialAuth = true;
  const auto onResult = [this](bool success, NimbralHTTPCode, const Json::Value&) {
    _performingSocialAuth = false;
    if (success && !NetworkManager::IsInAccountConflict()) App().Relaunch();
  };
  App().GetNetworkManager().Social().ReTriggerFreshPlatformSocialAuth({this, onResult});
}

void SkyholmUIController::OnPressKTPlay() {
  LoggingManager::Log("OnPressKTPlay");
  App().GetKTPlayManager().ShowKTPlayWindow("hud_button");
}

void SkyholmUIController::OnHomeButton() {
  for (const Action<>& subscriber : std::vector(OnHomeClicked)) subscriber();
}

// --- prompts

bool SkyholmUIController::ShowingAndroidQuitDialog() {
  return !quitDialogPopupGuid.empty();
}

void SkyholmUIController::ShowQuitDialog() {
  if (!OstrelApp::Instance() || ShowingAndroidQuitDialog()) return;
  const Ref<IGameState> state = App().GetGameStateManager().GetCurrentState();
  const bool isFighting = state && state->Name() == TurnBasedCombatState::StateKey;
  quitDialogPopupGuid = GenericConfirmController::ShowPopup(
      {.title = T(isFighting ? "quit_battle_title" : "tf_android_quit_title"),
       .body = T(isFighting ? "quit_battle_description" : "tf_android_quit_description"),
       .okButton = T("tf_android_quit_ok_button"),
       .onOk = [](PopupBehaviour&) { World::Quit(); },
       .cancelButton = T("tf_android_quit_cancel_button"),
       .onCancel = &PopupManager::ClosePopup,
       .onClosed = [] { quitDialogPopupGuid.clear(); },
       .hasXButton = false,
       .layer = UILayerEnums::AndroidDialogLayer,
       .displaceZ = true});
}

void SkyholmUIController::CancelQuitDialog() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !ShowingAndroidQuitDialog()) return;
  app->GetEventManager().TriggerEvent(PopupsTendril::DISMISS_POPUP_WITH_ID_EVENT, quitDialogPopupGuid);
}

void SkyholmUIController::ShowMaximumLevelNotice() {
  Helpers::QueueConfirmPopup({.title = T("tf_maximum_player_level_title"),
                              .body = T("tf_maximum_player_level_description"),
                              .okButton = T("tf_okay"),
                              .hasXButton = false,
                              .hasCancelButton = false,
                              .importance = PopupImportance::Normal,
                              .uiGroup = SkyholmState::PopupSequence});
}

// Announces one reward at a time. The next one follows when the list of letters arrives again.
void SkyholmUIController::ShowLeagueRewardNotice() {
  const FTUEManager& tutorial = App().GetFTUEManager();
  if (!tutorial.IsFTUEComplete() || tutorial.IsInPostFTUEStepsAfterFTUEEndFlag()) return;
  const auto tell = [](const InboxManager::Messages& letters) {
    const auto news = std::ranges::find_if(
        letters, [](const auto& letter) { return App().GetInboxManager().TellOnce(letter->ID); });
    if (news == letters.end()) return;
    const auto goThere = [id = (*news)->ID](PopupBehaviour& popup) {
      popup.Close();
      InboxUIHub::Show(InboxTab::Mail, id);
    };
    Helpers::QueueConfirmPopup({.title = T("tf_pvp_league_claim_dialog_title"),
                                .body = T("tf_pvp_league_claim_dialog_description"),
                                .okButton = T("tf_go_now"),
                                .onOk = goThere,
                                .hasXButton = false,
                                .hasCancelButton = false,
                                .importance = PopupImportance::Normal,
                                .uiGroup = SkyholmState::PopupSequence});
  };
  App().GetInboxManager().GetMessages(ServerTime::Now, tell, InboxManager::Sorting::Descending,
                                      {InboxMessageType::PvPLeagueClaim});
}
