#include "game/hub/EventsSkyholmRoom.h"

#include "engine/objects/References.h"
#include "game/analytics/TrackingManager.h"
#include "game/app/OstrelApp.h"
#include "game/hub/SkyholmV2Controller.h"

static const Json::Registered<EventsSkyholmRoom> registered;

void EventsSkyholmRoom::Describe(Type<EventsSkyholmRoom>& type) {
  type.Base<QuietSkyholmRoom>();
  JSON_FIELDS(EventsSkyholmRoom, TimerScreenNode, EventSubType);
}

void EventsSkyholmRoom::OnSetup() {
  if (IsActivated()) ShowTimer();
}

void EventsSkyholmRoom::OnUnlocked() {
  _app->GetTrackingManager().TrackSkyholmRoomUnlock(roomName);
  ShowTimer();
}

void EventsSkyholmRoom::ShowTimer() {
  if (!TimerScreenNode || TimerScreenNode->ChildCount() > 0) return;  // it outlives a visit
  _app->GetSkyholmController().ShowEventTimer(TimerScreenNode, EventSubType);
}
