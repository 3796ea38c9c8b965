#include "game/events/EventUtils.h"

#include "game/common/OstrelApp.h"
#include "game/data/records/ScheduledEvent.h"
#include "game/events/EventSeenTracking.h"
#include "game/profile/ProfileData.h"

void EventUtils::GoToLiveEventMap(const OstrelApp& app, const ScheduledEvent& event, bool markSeen) {
  app.GetURLHandler().HandleURL("vorsk://liveEvent?campaignId=" + event.Campaign->ProtoID +
                                "&mapId=" + event.Map.NormalMapID());
  if (markSeen) EventSeenTracking::MarkEventSeen(app.GetOptionsManager(), event);
}

const char* EventUtils::RoomOf(CampaignSubType subType) {
  if (subType == CampaignSubType::CharacterEvent) return "CharacterEventsRoom";
  return subType == CampaignSubType::LegendaryEvent ? "LegendaryEventsRoom" : "LiveEventsRoom";
}

bool CampaignPrototype::IsCampaignEventRoomUnlocked(const ProfileData& player, CampaignSubType subType) {
  return player.IsRoomUnlocked(EventUtils::RoomOf(subType));
}

std::string EventUtils::CacheIdForCampaign(CampaignSubType subType, CampaignType type) {
  return "EventsOfType_" + std::string(Json::NameOf(type)) + "_" + std::string(Json::NameOf(subType));
}
