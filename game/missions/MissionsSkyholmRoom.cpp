#include "game/missions/MissionsSkyholmRoom.h"

#include "game/common/OstrelApp.h"
#include "game/missions/MissionsUC.h"

static const Json::Registered<MissionsSkyholmRoom> registered;

void MissionsSkyholmRoom::Describe(Type<MissionsSkyholmRoom>& type) {
  type.Base<SkyholmRoom>();
}

Routine MissionsSkyholmRoom::RoomEnterCoroutine(RoomParams) {
  co_return;
}

void MissionsSkyholmRoom::DoClick() {
  _app->GetEventManager().QueueEvent(MissionsUC::ShowMissionsEventName, "");
}
