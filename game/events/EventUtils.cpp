#include "game/events/EventUtils.h"

#include "game/common/OstrelApp.h"
#include "game/data/records/ScheduledEvent.h"
#include "game/events/EventSeenTracking.h"

void EventUtils::GoToLiveEventMap(const OstrelApp& app, const ScheduledEvent& event, bool markSeen) {
  app.GetURLHandler().HandleURL("vorsk://liveEvent?campaignId=" + event.Campaign->ProtoID +
                                "&mapId=" + event.Map.NormalMapID());
  if (markSeen) EventSeenTracking::MarkEventSeen(app.GetOptionsManager(), event);
}

std::string EventUtils::CacheIdForCampaign(CampaignSubType subType, CampaignType type) {
  return "EventsOfType_" + std::string(Json::NameOf(type)) + "_" + std::string(Json::NameOf(subType));
}
