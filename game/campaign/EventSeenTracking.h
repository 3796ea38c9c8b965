#pragma once

#include "game/app/Event.h"

class OptionsManager;
struct ScheduledEvent;

// Remembers on the device which live events the player has looked at.
// later: MarkEventUnseen, GarbageCollectSeenData
class EventSeenTracking {
 public:
  static constexpr EventName<> SeenDataUpdatedMessage{"SeenEventsDataUpdated"};

  static std::string CreateIdForScheduledEvent(const ScheduledEvent& event);
  static bool WasEventSeen(OptionsManager& options, int64_t now, const ScheduledEvent& event);  // and is open
  static void MarkEventSeen(OptionsManager& options, const ScheduledEvent& event);
};
