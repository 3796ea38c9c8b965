#pragma once

#include "game/data/records/CampaignPrototype.h"

class OstrelApp;
struct ScheduledEvent;

// Opens live events, and names the cached lists of events.
class EventUtils {
 public:
  static void GoToLiveEventMap(const OstrelApp& app, const ScheduledEvent& event, bool markSeen);
  static const char* RoomOf(CampaignSubType subType);  // the hub's room for such events
  static std::string CacheIdForCampaign(CampaignSubType subType, CampaignType type);
};
