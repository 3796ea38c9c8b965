#include "game/arena/MapTerminalSkyholmRoom.h"

#include "game/analytics/TrackingManager.h"
#include "game/app/OstrelApp.h"
#include "game/arena/PvPNodeManager.h"
#include "game/arena/PvpHub.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"

namespace {

const Json::Registered<MapTerminalSkyholmRoom> registered;

// "vorsk://...?pvpId=...&tabType=Top"
const SkyholmDoor door("arena", [](const URLHandler::Arguments& query) {
  const std::string event = URLHandler::FirstValue(query, "pvpId");
  const std::optional<int32_t> tab =
      EnumTableOf(PvpHub::PvpTabType()).Find(URLHandler::FirstValue(query, "tabType"));
  PvpHub::Show(event.empty() ? PvPMatchManager::DefaultEvent : event,
               static_cast<PvpHub::PvpTabType>(tab.value_or(0)));
});

}  // namespace

void MapTerminalSkyholmRoom::Describe(Type<MapTerminalSkyholmRoom>& type) {
  type.Base<SkyholmRoom>();
  JSON_FIELDS(MapTerminalSkyholmRoom, eventType, eventSubType);
}

void MapTerminalSkyholmRoom::OnSetup() {
  if (IsActivated()) _app->GetEventManager().QueueEvent(MapTerminalRoomReadyEventName);
}

void MapTerminalSkyholmRoom::OnUnlocked() {
  _app->GetTrackingManager().TrackSkyholmRoomUnlock(RoomName);
  _app->GetEventManager().QueueEvent(MapTerminalRoomReadyEventName);
}

Routine MapTerminalSkyholmRoom::RoomEnterCoroutine(RoomParams) {
  co_return;
}

void MapTerminalSkyholmRoom::OnRoomExited(const Ref<SkyholmRoom>&) {
  _app->GetUIManager().DismissAllFromLayer(UILayerEnums::DefaultScreenLayer, false);
}

void MapTerminalSkyholmRoom::DoClick() {
  const Ref<SkyholmState> hub = SkyholmState::Current();
  if (!hub) return;
  if (_app->GetProfile().PvPNodeManager().GetArenaDisplayState() == ArenaState::Active)
    _app->GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName, "Teleporter");
  // later: the "event.selection.menu" of eventType and eventSubType, once there is one
  hub->OpenPvP();
}
