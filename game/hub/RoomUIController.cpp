#include "game/hub/RoomUIController.h"

#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmState.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/Screens.h"

static const Json::Registered<RoomUIController> registered;

void RoomUIController::Describe(Type<RoomUIController>& type) {
  type.Base<BaseRoomUIController>();
}

std::shared_ptr<RoomUIController::RoomUIParam> RoomUIController::RoomUIParam::In(const std::any& param) {
  const auto* room = Parameter::If<std::shared_ptr<RoomUIParam>>(param);
  return room ? *room : nullptr;
}

void RoomUIController::Show(const std::string& roomName, const RoomParams& roomParams,
                            bool attemptUIHistoryRollback) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  // An open room goes on to the new place by itself. A second screen would leave an empty sky when it closes.
  const Ref<SkyholmState> hub = SkyholmState::Current();
  const Ref<SkyholmRoom> open = hub ? hub->GetActiveRoom() : nullptr;
  if (open && open->roomName == roomName) {
    hub->SwitchToRoom(roomName, roomParams);
    return;
  }
  const auto param = std::make_shared<RoomUIParam>(roomName, roomParams);
  FlowHelpers::CreateGoToUiChain(app->GetUIManager(), "RoomUIController - Go To Room " + roomName, UIKey,
                                 param, attemptUIHistoryRollback, {}, true)
      ->Commit();
}

void RoomUIController::OnEnter(int32_t, const std::any& param) {
  if (const auto room = Parameter::Record<RoomUIParam>(param)) SetRoom(room->roomName, room->roomParam);
}

void RoomUIController::OnBackClicked() {
  Screens::Leave(UIKey);
}
