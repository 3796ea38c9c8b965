#include "game/campaign/EventSeenTracking.h"

#include "game/app/OstrelApp.h"
#include "game/campaign/ScheduledEvent.h"
#include "game/common/StatePool.h"

namespace {

// Each kind of event has a preference of its own.
StatePool<bool> SeenOfItsKind(OptionsManager& options, const ScheduledEvent& event) {
  const std::string key = "SeenEvents" + std::string(Json::NameOf(event.Campaign->SubType));
  return {options, key, false, Json::Factory::CreateBoolean, &Json::Value::AsBoolean};
}

}  // namespace

std::string EventSeenTracking::CreateIdForScheduledEvent(const ScheduledEvent& event) {
  return event.OwningScheduleId + ":" + std::to_string(event.StartTime);
}

bool EventSeenTracking::WasEventSeen(OptionsManager& options, int64_t now, const ScheduledEvent& event) {
  return event.IsEventOpen(now) && SeenOfItsKind(options, event).Get(CreateIdForScheduledEvent(event));
}

void EventSeenTracking::MarkEventSeen(OptionsManager& options, const ScheduledEvent& event) {
  SeenOfItsKind(options, event).Set(CreateIdForScheduledEvent(event), true);
  OstrelApp::Instance()->GetEventManager().QueueEvent(SeenDataUpdatedMessage);
}
