#pragma once

#include "game/cellar/Event.h"
#include "game/data/records/ScheduledEvent.h"

class OptionsManager;

// Remembers on the device which live events the player has looked at.
class EventSeenTracking {
 public:
  static constexpr EventName<> SeenDataUpdatedMessage{"SeenEventsDataUpdated"};

  static std::string CreateIdForScheduledEvent(const ScheduledEvent& event);
  static bool WasEventSeen(OptionsManager& options, int64_t now, const ScheduledEvent& event);  // if open
  static void MarkEventSeen(OptionsManager& options, const ScheduledEvent& event);
  static void MarkEventUnseen(OptionsManager& options, const ScheduledEvent& event);
  // Forgets all events of this kind that are not open.
  static void GarbageCollectSeenData(OptionsManager& options, int64_t now,
                                     const std::vector<ScheduledEvent>& events, CampaignSubType subType);
};
