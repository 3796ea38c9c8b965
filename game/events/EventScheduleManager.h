#pragma once

#include <set>

#include "game/cellar/Listening.h"
#include "game/data/records/EventSchedulePrototype.h"
#include "game/data/records/ScheduledEvent.h"

class OstrelApp;

// Compares the schedules of live events and tournaments with the server's clock. It announces events that
// open or close, lists the coming ones, and tells which ones are open now.
class EventScheduleManager final : public Tracked {
 public:
  using Schedule = std::shared_ptr<const EventSchedulePrototype>;
  using Schedules = std::vector<Schedule>;
  using Events = std::vector<ScheduledEvent>;
  using ScheduleIds = std::optional<std::set<std::string>>;  // empty for all of them

  static constexpr EventName<Schedule> LiveEventBecameVisibleMessage{"LiveEventBecameVisible"};
  static constexpr EventName<Schedule> LiveEventScheduleActivatedMessage{"LiveEventScheduleActivated"};
  static constexpr EventName<Schedule> LiveEventScheduleDeactivatedMessage{"LiveEventScheduleDeactivated"};
  static constexpr EventName<Schedule> LiveEventOpenedMessage{"LiveEventOpened"};
  static constexpr EventName<Schedule> LiveEventClosedMessage{"LiveEventClosed"};
  static constexpr EventName<Schedules> LiveEventScheduleRefreshRequiredMessage{"LiveEventRefreshRequired"};
  static constexpr EventName<std::string> LiveEventProgressResetMessage{"LiveEventProgressReset"};  // the map

  bool ForceUnlockAll = false;  // makes every campaign visible and open

  void Setup(const OstrelApp& app);
  void Teardown();
  void OnUpdate();

  const Schedules& AllLiveEventSchedules();  // empty until the game's data are loaded

  // --- open and coming events, up to the last midnight that the configuration lets the player see
  Events GetScheduledEvents(int64_t now, CampaignType type, CampaignSubType subType,
                            const ScheduleIds& validScheduleIds = {});
  // Open events come first, and then the others by time.
  Events GetSortedScheduledEvents(int64_t now, CampaignType type, CampaignSubType subType,
                                  const ScheduleIds& validScheduleIds = {});
  // The same, cached for half an hour. An id always gives the list for the arguments of its first call,
  // unless schedules are named.
  Events GetCachedSortedScheduledEvents(const std::string& cacheId, int64_t now, CampaignType type,
                                        CampaignSubType subType, const ScheduleIds& validScheduleIds = {});
  std::optional<ScheduledEvent> GetScheduledEventForCampaignId(int64_t now, std::string_view campaignId,
                                                               CampaignType type, CampaignSubType subType);

  // --- one campaign. Campaigns that are not live events are always visible and open.
  bool IsCampaignActive(const CampaignPrototype& campaign, int64_t now);
  bool IsCampaignVisible(const CampaignPrototype& campaign, int64_t now);
  bool IsCampaignWithMapActive(const CampaignPrototype& campaign, std::string_view mapId, int64_t now);
  bool IsCampaignWithBattleIDActive(const CampaignPrototype& campaign, int64_t now,
                                    std::string_view scriptedBattleId);
  Schedule GetScheduleForCampaign(const CampaignPrototype& campaign, std::string_view mapId, int64_t now);
  // The time until the map opens or closes; -1 if it never does.
  int64_t GetLeastLogicalTimeRemaining(const CampaignPrototype& campaign, std::string_view mapId,
                                       int64_t now);

 private:
  struct ScheduledEventsList {
    int64_t timeOffset;  // between the caller's time and the server's
    CampaignType type;
    CampaignSubType subType;
    ScheduleIds validScheduleIds;
    Events data = {};
    int64_t expires = 0;
  };

  bool Announce(const Schedule& schedule, int64_t now);
  bool IsAlwaysOpen(const CampaignPrototype& campaign) const;
  Schedules SchedulesOf(const CampaignPrototype& campaign);
  int64_t VisibleAt(const EventSchedulePrototype& schedule) const;

  const OstrelApp* _app = nullptr;  // between Setup and Teardown
  std::optional<Schedules> _allLiveEventSchedules;
  std::map<std::string, ScheduledEventsList> _resultsCache;
  int64_t _lastTimeChecked = 0;
  std::unordered_map<std::string, int64_t> _eventCheckExpireTimes;  // until then, the schedule cannot change
  Listening _heard;
};
