#include "game/events/EventSeenTracking.h"

#include "game/cellar/StatePool.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"

namespace {

// Each kind of event has a preference of its own.
StatePool<bool> SeenOfKind(OptionsManager& options, CampaignSubType subType) {
  const std::string key = "SeenEvents" + std::string(Json::NameOf(subType));
  return {options, key, false, Json::Factory::CreateBoolean, &Json::Value::AsBoolean};
}

void Announce() {
  App().GetEventManager().QueueEvent(EventSeenTracking::SeenDataUpdatedMessage);
}

}  // namespace

std::string EventSeenTracking::CreateIdForScheduledEvent(const ScheduledEvent& event) {
  return event.OwningScheduleId + ":" + std::to_string(event.StartTime);
}

bool EventSeenTracking::WasEventSeen(OptionsManager& options, int64_t now, const ScheduledEvent& event) {
  return event.IsEventOpen(now) &&
         SeenOfKind(options, event.Campaign->SubType).Get(CreateIdForScheduledEvent(event));
}

void EventSeenTracking::MarkEventSeen(OptionsManager& options, const ScheduledEvent& event) {
  SeenOfKind(options, event.Campaign->SubType).Set(CreateIdForScheduledEvent(event), true);
  Announce();
}

void EventSeenTracking::MarkEventUnseen(OptionsManager& options, const ScheduledEvent& event) {
  SeenOfKind(options, event.Campaign->SubType).Set(CreateIdForScheduledEvent(event), false);
  Announce();
}

void EventSeenTracking::GarbageCollectSeenData(OptionsManager& options, int64_t now,
                                               const std::vector<ScheduledEvent>& events,
                                               CampaignSubType subType) {
  std::vector<std::string> open;
  for (const ScheduledEvent& event : events) {
    if (event.IsEventOpen(now)) open.push_back(CreateIdForScheduledEvent(event));
  }
  SeenOfKind(options, subType).GarbageCollect(open);
  Announce();
}
