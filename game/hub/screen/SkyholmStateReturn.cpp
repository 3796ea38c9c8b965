// What happens when the player enters the hub: first the requested screen opens, and then everything that has
// waited is shown, one pop-up after the other.
#include "engine/device/Preferences.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/World.h"
#include "game/analytics/TrackingManager.h"
#include "game/assets/audio/MusicManager.h"
#include "game/battle/OutpostManager.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapSkyholmRoom.h"
#include "game/cellar/Moment.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/hub/CombatCameraDollyStrategy.h"
#include "game/hub/RoomUIController.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/screen/SkyholmUIController.h"
#include "game/missions/MissionManager.h"
#include "game/profile/EscrowManager.h"
#include "game/profile/Profile.h"
#include "game/system/messages/GenericServerMessageHandler.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/OutsideLink.h"
#include "game/ui/framework/popups/FadeToColorController.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "game/ui/framework/tendrils/Tendril.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "game/ui/kit/floating/FloatersUIController.h"

namespace {

constexpr const char* hubMusic = "backgroundMusicAssetSkyholm";
constexpr float musicFade = 3;
constexpr Color black{0, 0, 0, 1};

std::string roomToLookAt;  // when the player is back, even from another scene

using Popup = SkyholmReturnPopup;

bool NamesAScreen(const std::shared_ptr<SkyholmStateParams>& params) {
  if (!params || params->startingRoomUI.empty()) return false;
  const auto room = RoomUIController::RoomUIParam::In(params->startingRoomUIParam);
  return !room || !room->roomName.empty();
}

// If the screen is not a room, its cutscene is in JSON parameters.
std::string TakeCutscene(const SkyholmStateParams& params) {
  const auto room = RoomUIController::RoomUIParam::In(params.startingRoomUIParam);
  if (room && room->roomParam) return std::exchange(room->roomParam->cutscene, "");
  const auto* args = Parameter::If<Json::Value>(params.startingRoomUIParam);
  const auto sent = args ? BaseSkyholmRoomParams::FromJsonObject<BaseSkyholmRoomParams>(*args) : nullptr;
  if (!sent) return "";
  args->Remove("room_cutscene");
  return sent->cutscene;
}

// If another screen opens at once, everything stays dark until that one appears, so that home does not flash
// up before it. If none opens, home appears.
void BeginInTheDark() {
  FadeToColorController& cover = *App().GetFullscreenFadeToColor();
  cover.FadeOut(black, 0, {});
  cover.FadeIn(black, FadeToColorController::STANDARD_FADE_DURATION, {});
}

// When the player comes home to a scene of the story, it is evening there for the rest of that day.
void SetTheSun(bool bringsEvening) {
  const std::string key = "EveningAtHome_" + App().GetProfile().GetID(),
                    today = std::to_string(Moment::EndOfDay());
  if (bringsEvening) Preferences::SetString(key, today);
  const Ref<Object> sun = Object::Find("Skyholm/Sun");
  if (!sun) return;
  const std::string_view now = Preferences::GetString(key) == today ? "Evening" : "Afternoon";
  for (const auto& hour : sun->Children()) hour->SetActive(hour->Name() == now);
}

// The end of the story sends the player there. After that, the map opens where the player was last, as usual.
void ChooseHighRoadAfterTheStory() {
  CampaignManager& campaigns = App().GetCampaignManager();
  const CampaignManager::Campaign story = campaigns.GetCurrentlyActiveCampaign(CampaignType::Normal);
  if (story && campaigns.IsCampaignComplete(*story))
    MapSkyholmRoom::SetLastUsedCampaignMode(App().GetOptionsManager(), CampaignMap::HardMode);
}

}  // namespace

void SkyholmState::OnStateEntered(const std::any& param) {
  _camera = World::FindFirst<CombatCamera>();
  if (_camera && !_camera->IsSetup()) _camera->Setup();  // the scene may still exist from the last visit
  App().SetDeviceCanSleep(true);
  App().GetProfile().OutpostManager().SendUnsentResult();

  UIManager& ui = App().GetUIManager();
  ui.ReplaceLayer(UILayerEnums::FloatersLayer, FloatersUIController::UIKey);
  _floatersUI = World::FindFirst<FloatersUIController>();
  if (_floatersUI) _floatersUI->EnableLayer(static_cast<int32_t>(FloatersUIController::FloaterType::Other));

  // If a room's screen follows at once, the hub's own one would only flash up.
  const Params params = Parameter::Record<SkyholmStateParams>(param);
  const auto room = params ? RoomUIController::RoomUIParam::In(params->startingRoomUIParam) : nullptr;
  if (room && !room->roomName.empty()) return Continue(params);
  const Action<> onShown(this, [this, params] { Continue(params); });
  ui.GoBackToUIWithNewDataOrCreate(SkyholmUIController::UIKey, param, 0, UILayerEnums::ZozErevTopBarLayer,
                                   true, nullptr, onShown);
}

void SkyholmState::Continue(const Params& params) {
  if (Current() != this) return;  // the player has left before the screen opened
  MusicManager& music = App().GetMusicManager();
  if (music.HasMusicTrack(hubMusic)) music.PlayMusic(music.GetMusicTrack(hubMusic), true, musicFade, true);
  Listen();
  App().GetGenericServerMessageHandler().QueueMessagePopups();
  InitRooms();
  _returning = App().CoroutineRunner().Start(OnReturnToSkyholm(params), this);
}

Routine SkyholmState::OnReturnToSkyholm(Params params) {
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::DefaultScreenLayer);
  Ref<SkyholmRoom> initialRoom = _activeRoom;
  const OutpostManager& battles = App().GetProfile().OutpostManager();
  std::string scene = params ? TakeCutscene(*params) : "";
  if (scene.empty()) scene = battles.SceneAtHome();  // no matter how the player has left the victory
  _switchingOutToStartingRoom = params || !scene.empty();
  SetTheSun(!scene.empty());
  // The loading picture leaves the scene in the dark.
  if (const Ref<FadeToColorController> cover = App().GetFadeToColor()) cover->FadeIn(black, 0, {});
  if (!scene.empty()) {
    // If the player closed the game right after a victory, a pop-up first says that it counts.
    while (!params && (App().IsBusyConnecting() || !SystemPopups::Open().empty())) co_await NextFrame();
    // The next screen covers the scene while it fades.
    co_await App().GetCutsceneManager().PlayAndWait(scene, false, true,
                                                    static_cast<int32_t>(TendrilFlag::Transitory));
    battles.ForgetSceneAtHome();
    ChooseHighRoadAfterTheStory();
  }
  if (NamesAScreen(params)) {
    if (scene.empty()) BeginInTheDark();
    co_await OpenStartingScreen(params);
    if (_activeRoom) initialRoom = _activeRoom;
  } else {
    if (!scene.empty()) co_await App().GetCutsceneManager().WaitUntilSpeakersLeave();
    ShowOverview();
  }
  _switchingOutToStartingRoom = false;
  // Links wait until now, because the starting screen would cover what they open.
  _urlHandle = App().GetURLHandler().AddURLConfig("vorsk", "skyholm", {this, &SkyholmState::HandleURL});
  ShowReturnPopups(params, initialRoom);
  if (!scene.empty() && _skyholmUIPresent) OnSkyholmUICreated();  // it was created during the cutscene
  OutsideLink::OpenWaiting(true);
}

Routine SkyholmState::OpenStartingScreen(Params params) {
  const auto shown = std::make_shared<bool>(false);
  GoToUI(params->startingRoomUI, params->startingRoomUIParam, true, [shown] { *shown = true; });
  while (!*shown) co_await NextFrame();
  while (_activeRoom && !_activeRoom->IsEntered()) co_await NextFrame();
}

void SkyholmState::ShowReturnPopups(const Params& params, const Ref<SkyholmRoom>& initialRoom) {
  if (App().GetFTUEManager().TriggerEvent("EnterSkyholm")) {
    App().GetUIManager().DismissAllFromLayer(UILayerEnums::DefaultScreenLayer);
    return;
  }
  if (params && params->UnlockNewChapter) App().GetEventManager().TriggerEvent(MapManager::UnlockNextChapter);
  // The celebration replaces the hub's screen, so the gifts wait until that is back. If the player starts at
  // another screen, the hub's own one is still to come, and shows the gifts anyway.
  if (App().GetProfile().LevelUp && !NamesAScreen(params)) _calledLoginRewardsShow = true;
  App().GetProfile().PerformPlayerLevelUp();
  OpenSpecialOffers();
  AutoShowLoginBonuses();
  Popup::Show(Popup::AbandonedBattles);
  OnReturnToSkyholmShowNewAlliance();
  Popup::Show(Popup::RateMe);
  if (_activeRoom && _activeRoom == initialRoom) QueueRoomFollowUp();
  ShowMissionAlerts();
  TrackingManager::Current().TrackReturnToSkyholm();
  Popup::Show(Popup::PushNotifications);
  TrackingManager::Current().UpdateUserProperties(App().GetProfile().ProfileData());
}

void SkyholmState::QueueRoomFollowUp() {
  const auto followUp = [this](PopupBehaviour& popup) {
    const Action<> close(&popup, &PopupBehaviour::Close);
    _activeRoom ? _activeRoom->OnSkyholmOpenExtraAction(close) : close();
  };
  Helpers::QueueActionPopup(Helpers::PopupAction(this, followUp), false, PopupImportance::Action, {},
                            PopupSequence);
}

// --- while the player is here

void SkyholmState::OnSkyholmUICreated() {
  _skyholmUIPresent = true;
  if (_switchingOutToStartingRoom) return;  // a cutscene begins, or a screen that needs none of this
  if (!_activeRoom) CreateRoomLabels();
  if (IsShowingRoom()) return;
  FTUEManager& tutorial = App().GetFTUEManager();
  if (tutorial.IsInFTUEAlliance()) {
    tutorial.TriggerEvent(FTUETrigger::EnterSkyholmAllianceTrigger);
    return;
  }
  if (tutorial.IsInFTUERedAlerts()) {
    const bool isOpen = App().GetProfile().ProfileData().IsRoomUnlocked("SurvivalModeRoom");
    tutorial.TriggerEvent(isOpen ? FTUETrigger::GoToRedAlertsScreenTrigger
                                 : FTUETrigger::EnterSkyholmRedAlertsTrigger);
    return;
  }
  AutoShowLoginBonuses();
  OpenSpecialOffers();
  OnReturnToSkyholmShowNewAlliance();
  Popup::Show(Popup::RateMe);
}

void SkyholmState::OnUpdate() {
  ProcessRefundablesInEscrow();
  const Vec2 window(Graphics::Width(), Graphics::Height());
  if (std::exchange(_window, window) != window && _activeRoom) _activeRoom->PlaceCamera();
  // A cutscene that waits here would take the camera away again.
  if (!roomToLookAt.empty() && _skyholmUIPresent && !_switchingOutToStartingRoom && !_activeRoom)
    LookAtRoom();
}

void SkyholmState::ReturnToLookAt(const std::string& roomName) {
  roomToLookAt = roomName;
  ReturnToSkyholmUI();
}

void SkyholmState::LookAtRoom() {
  const auto dolly = _camera ? As<CombatCameraDollyStrategy>(_camera->CurrentStrategy()) : nullptr;
  const Ref<SkyholmRoom> room = dolly ? GetRoom(std::exchange(roomToLookAt, "")) : nullptr;
  _isShowingRoom = room != nullptr;
  if (room) dolly->DriftTo(room->Owner().Position());
}

// The player came back to see what is new. Lessons, gifts and offers wait until the next return.
bool SkyholmState::IsShowingRoom() const {
  return _isShowingRoom || !roomToLookAt.empty();
}

// --- the steps

bool SkyholmState::IsTutorialOver() const {
  return App().GetFTUEManager().IsFTUEComplete();
}

bool SkyholmState::MayInterrupt() const {
  return _skyholmUIPresent && !_switchingOutToStartingRoom && !IsShowingRoom() && IsTutorialOver() &&
         !App().GetFTUEManager().IsInPostFTUEStepsAfterFTUEEndFlag();
}

void SkyholmState::OpenSpecialOffers() {
  if (MayInterrupt()) Popup::Show(Popup::SpecialOffers);
}

void SkyholmState::AutoShowLoginBonuses() {
  if (MayInterrupt() && !_calledLoginRewardsShow) _calledLoginRewardsShow = Popup::Show(Popup::LoginBonuses);
}

void SkyholmState::OnReturnToSkyholmShowNewAlliance() {
  if (MayInterrupt()) Popup::Show(Popup::AllianceNews);
}

// No pop-up is needed, because the missions have a badge.
void SkyholmState::ShowMissionAlerts() {
  if (IsTutorialOver()) App().GetProfile().MissionManager().GetAndClearAlerts();
}

void SkyholmState::ProcessRefundablesInEscrow() {
  const EscrowManager& escrow = App().GetEscrowManager();
  if (_showingEscrowRefundDialog || escrow.NumRefundables() < 1 || escrow.NumRefundsInFlight() > 0) return;
  if (App().GetUIManager().GetTendrilManager().CurrentTendrilCollectionId() != SkyholmUIController::UIKey)
    return;
  const std::string entry = escrow.FindNextRefundableEntryId(false);
  if (entry.empty() || !Popup::_offerRefund) return;
  _showingEscrowRefundDialog = true;
  Popup::_offerRefund(entry, {this, [this] { _showingEscrowRefundDialog = false; }});
}
