#include "game/hub/RoomUIController.h"

#include "game/app/OstrelApp.h"
#include "game/app/services/LocalizationManager.h"
#include "game/hub/SkyholmState.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/URLHandler.h"

static const Json::Registered<RoomUIController> registered;

void BaseRoomUIController::Describe(Type<BaseRoomUIController>& type) {
  type.Base<UIElement>();
}

Ref<SkyholmState> BaseRoomUIController::GetSkyholmState() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  return app ? As<SkyholmState>(app->GetGameStateManager().GetCurrentState()) : nullptr;
}

Ref<SkyholmRoom> BaseRoomUIController::GetSkyholmRoom() const {
  const Ref<SkyholmState> state = GetSkyholmState();
  return state ? state->GetRoom(_roomName) : nullptr;
}

void BaseRoomUIController::SetRoom(std::string roomName, std::any roomParam) {
  Start(EnterRoom(std::move(roomName), std::move(roomParam)));
}

Routine BaseRoomUIController::EnterRoom(std::string roomName, std::any roomParam) {
  const Ref<SkyholmState> state = GetSkyholmState();
  if (!state) co_return;
  _roomName = roomName;
  co_await state->SwitchToRoom(roomName, roomParam);
  OnEnteredRoom();
}

void BaseRoomUIController::LeaveRoom() {
  if (const Ref<SkyholmState> state = GetSkyholmState()) state->LeaveRoom();
}

void BaseRoomUIController::OnExit(int32_t) {
  if (!_roomName.empty()) LeaveRoom();
}

void RoomUIController::Describe(Type<RoomUIController>& type) {
  type.Base<BaseRoomUIController>();
  type.Field("title", &RoomUIController::title);
  type.Field("note", &RoomUIController::note);
  type.Operation("OnBackClicked", &RoomUIController::OnBackClicked);
}

void RoomUIController::Show(const std::string& roomName, const std::any& roomParams,
                            bool attemptUIHistoryRollback) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  const auto param = std::make_shared<RoomUIParam>(roomName, roomParams);
  FlowHelpers::CreateGoToUiChain(app->GetUIManager(), "RoomUIController - Go To Room " + roomName, UIKey,
                                 param, attemptUIHistoryRollback, {}, true)
      ->Commit();
}

void RoomUIController::OnEnter(int32_t, const std::any& param) {
  if (const auto* room = std::any_cast<std::shared_ptr<RoomUIParam>>(&param))
    SetRoom((*room)->roomName, (*room)->roomParam);
}

// later: nothing, once every room has its feature
void RoomUIController::OnEnteredRoom() {
  const Ref<SkyholmRoom> room = GetSkyholmRoom();
  if (!room || !title || !note) return;
  const LocalizationManager& texts = OstrelApp::Instance()->GetLocalizationManager();
  title->SetText(texts.T(room->roomLabelLocKey));
  note->SetText(texts.T("hub_room_not_yet"));
}

void RoomUIController::OnBackClicked() {
  OstrelApp::Instance()->GetURLHandler().HandleURL(
      "ui://gobackpast?uikey=room.ui&n=1&uirollback=destructive&uitransition=FadeOutInViaBlack");
}
