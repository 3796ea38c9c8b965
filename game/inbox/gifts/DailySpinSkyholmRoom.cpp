#include "game/inbox/gifts/DailySpinSkyholmRoom.h"

#include "engine/objects/References.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmDoor.h"
#include "game/inbox/gifts/DailySpinUIController.h"
#include "game/inbox/gifts/DailySpinUIHub.h"

static const Json::Registered<DailySpinSkyholmRoom> registered;
static const SkyholmDoor door(
    "wheel", SkyholmDoor::AlsoByLink, [](const URLHandler::Arguments&) { return "DailySpinRoom"; },
    [](const URLHandler::Arguments&) { DailySpinUIHub::Show(); });

void DailySpinSkyholmRoom::Describe(Type<DailySpinSkyholmRoom>& type) {
  type.Base<SkyholmRoom>();
  JSON_FIELDS(DailySpinSkyholmRoom, dailySpinFloater, wheel);
}

void DailySpinSkyholmRoom::OnFrame() {
  const bool isFree =
      wheel->ActiveSelf() && IsActivated() && _app->GetDailySpinUIController().FreeSpinAvailable();
  if (dailySpinFloater && dailySpinFloater->ActiveSelf() != isFree) dailySpinFloater->SetActive(isFree);
}

Routine DailySpinSkyholmRoom::RoomEnterCoroutine(RoomParams) {
  co_await NextFrame();
}

void DailySpinSkyholmRoom::OnUnlocked() {
  TrackingManager::Current().TrackSkyholmRoomUnlock(roomName);
}

void DailySpinSkyholmRoom::DoClick() {
  DailySpinUIHub::Show();
}
