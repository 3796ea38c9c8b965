// What happens when the player comes into the hub: first the screen that was asked for, then, one pop-up
// after the other, everything that has waited.
#include "game/analytics/TrackingManager.h"
#include "game/app/OstrelApp.h"
#include "game/common/Helpers.h"
#include "game/hub/RoomUIController.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/SkyholmUIController.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/OutsideLink.h"

namespace {

constexpr EventName<> unlockNextChapter{"MapUnlockNewChapter"};  // later: MapManager's name

bool NamesAScreen(const SkyholmStateParams& params) {
  const auto room = RoomUIController::RoomUIParam::In(params.startingRoomUIParam);
  return !params.startingRoomUI.empty() && (!room || !room->roomName.empty());
}

}  // namespace

Routine SkyholmState::OnReturnToSkyholm(Params params) {
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::DefaultScreenLayer);
  Ref<SkyholmRoom> initialRoom = _activeRoom;
  // later: CutsceneManager plays the cutscene of the room's parameters, once
  if (params && NamesAScreen(*params)) {
    co_await OpenStartingScreen(params);
    if (_activeRoom) initialRoom = _activeRoom;
  } else {
    ShowOverview();
  }
  ShowReturnPopups(params, initialRoom);
  OutsideLink::OpenWaiting();  // later: the features' screens say which of them a link may show
}

Routine SkyholmState::OpenStartingScreen(Params params) {
  const auto shown = std::make_shared<bool>(false);
  GoToUI(params->startingRoomUI, params->startingRoomUIParam, true, [shown] { *shown = true; });
  while (!*shown) co_await NextFrame();
  while (_activeRoom && !_activeRoom->IsEntered()) co_await NextFrame();
}

void SkyholmState::ShowReturnPopups(const Params& params, const Ref<SkyholmRoom>& initialRoom) {
  // later: nothing of this, if the FTUEManager takes up "EnterSkyholm"
  if (params && params->UnlockNewChapter) App().GetEventManager().TriggerEvent(unlockNextChapter);
  App().GetProfile().PerformPlayerLevelUp();
  // later: special offers, login bonuses, abandoned survival battles, the alliance's news, RateMeUIHub
  if (_activeRoom && _activeRoom == initialRoom) QueueRoomFollowUp();
  // later: mission alerts
  App().GetTrackingManager().TrackReturnToSkyholm();
  // later: the push notifications that have waited
  App().GetTrackingManager().UpdateUserProperties(App().GetProfile().ProfileData());
}

void SkyholmState::QueueRoomFollowUp() {
  const auto followUp = [this](PopupBehaviour& popup) {
    const Action<> close(&popup, &PopupBehaviour::Close);
    _activeRoom ? _activeRoom->OnSkyholmOpenExtraAction(close) : close();
  };
  Helpers::QueueActionPopup(Helpers::PopupAction(this, followUp), false, PopupImportance::Action, {},
                            PopupSequence);
}

bool SkyholmState::HandleEvent(const IEvent& event) {
  if (event.Is(SkyholmUIController::SkyholmUICreatedEvent)) OnSkyholmUICreated();
  // later: mission alerts after every transaction; login bonuses when their record has changed
  return false;
}

void SkyholmState::OnSkyholmUICreated() {
  if (!_activeRoom) CreateRoomLabels();
  // later: the tutorial's triggers, or login bonuses, special offers, the alliance's news and RateMeUIHub
}

void SkyholmState::OnUpdate() {
  // later: "popup.escrow.refund" for one refund after the other
}
