#pragma once

#include "game/data/records/CampaignPrototype.h"

class OstrelApp;
struct ScheduledEvent;

// The way to a live event, and the names under which lists of events are kept.
class EventUtils {
 public:
  static void GoToLiveEventMap(const OstrelApp& app, const ScheduledEvent& event, bool markSeen);
  static const char* RoomOf(CampaignSubType subType);  // of the hub, where such events take place
  static std::string CacheIdForCampaign(CampaignSubType subType, CampaignType type);
};
