#include "game/hub/BaseRoomUIController.h"

#include "game/hub/SkyholmState.h"

void BaseRoomUIController::Describe(Type<BaseRoomUIController>& type) {
  type.Base<UIElement>();
  type.Operation("OnBackClicked", &BaseRoomUIController::OnBackClicked);
}

Ref<SkyholmState> BaseRoomUIController::GetSkyholmState() {
  return SkyholmState::Current();
}

Ref<SkyholmRoom> BaseRoomUIController::GetSkyholmRoom() const {
  const Ref<SkyholmState> state = GetSkyholmState();
  return state ? state->GetRoom(_roomName) : nullptr;
}

void BaseRoomUIController::SetRoom(std::string roomName, RoomParams roomParam) {
  Start(EnterRoom(std::move(roomName), std::move(roomParam)));
}

Routine BaseRoomUIController::EnterRoom(std::string roomName, RoomParams roomParam) {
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
