#include "game/arena/MapTerminalSkyholmRoom.h"

#include "game/analytics/TrackingManager.h"
#include "game/arena/PvPNodeManager.h"
#include "game/arena/PvpHub.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/KnownIds.h"
#include "game/data/records/PvPEventDataPrototype.h"
#include "game/events/EventSelectionMenuUIController.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"

namespace {

const Json::Registered<MapTerminalSkyholmRoom> registered;

const char* RoomOf(const URLHandler::Arguments&) {
  return MapTerminalSkyholmRoom::RoomName;
}

// "event" is the schedule of a tournament; by default, the weekly one opens. Input is blocked until then.
const SkyholmDoor door("arena", SkyholmDoor::AlsoByLink, &RoomOf, [](const URLHandler::Arguments& query) {
  const std::string schedule = URLHandler::FirstValue(query, "event");
  PvPMatchManager& arena = App().GetProfile().PvPMatchManager();
  const auto show = [&arena, schedule](const Json::Value&) {
    const auto event = arena.GetEventDataForScheduleID(schedule);
    PvpHub::Show(event ? event->ProtoID : KnownIds::Current().weeklyTournament);
  };
  arena.GetUserPvpDataFromServer({&arena, show}, true);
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
  TrackingManager::Current().TrackSkyholmRoomUnlock(RoomName);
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
  if (_app->GetProfile().PvPNodeManager().GetArenaDisplayState() != ArenaState::Active) return hub->OpenPvP();
  _app->GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName, "Teleporter");
  EventSelectionMenuUIController::Show(eventType, eventSubType);
}
