#pragma once

#include <set>

#include "game/cellar/Listening.h"
#include "game/data/records/EventSchedulePrototype.h"
#include "game/data/records/ScheduledEvent.h"

class OstrelApp;

// Holds the timetables of live events and tournaments against the server's clock: it announces what opens and
// closes, lists what is to come, and says what is open now.
class EventScheduleManager final : public Tracked {
 public:
  using Schedule = std::shared_ptr<const EventSchedulePrototype>;
  using Schedules = std::vector<Schedule>;
  using Events = std::vector<ScheduledEvent>;
  using ScheduleIds = std::optional<std::set<std::string>>;  // nothing: all of them

  static constexpr EventName<Schedule> LiveEventBecameVisibleMessage{"LiveEventBecameVisible"};
  static constexpr EventName<Schedule> LiveEventScheduleActivatedMessage{"LiveEventScheduleActivated"};
  static constexpr EventName<Schedule> LiveEventScheduleDeactivatedMessage{"LiveEventScheduleDeactivated"};
  static constexpr EventName<Schedule> LiveEventOpenedMessage{"LiveEventOpened"};
  static constexpr EventName<Schedule> LiveEventClosedMessage{"LiveEventClosed"};
  static constexpr EventName<Schedules> LiveEventScheduleRefreshRequiredMessage{"LiveEventRefreshRequired"};
  static constexpr EventName<std::string> LiveEventProgressResetMessage{"LiveEventProgressReset"};  // a map

  bool ForceUnlockAll = false;  // every campaign is visible and open

  void Setup(const OstrelApp& app);
  void Teardown();
  void OnUpdate();

  const Schedules& AllLiveEventSchedules();  // none until the game's data are there

  // --- what is open or to come, up to the last midnight that the configuration lets the player see
  Events GetScheduledEvents(int64_t now, CampaignType type, CampaignSubType subType,
                            const ScheduleIds& validScheduleIds = {});
  // What is open first, then by time.
  Events GetSortedScheduledEvents(int64_t now, CampaignType type, CampaignSubType subType,
                                  const ScheduleIds& validScheduleIds = {});
  // The same, kept for half an hour. An id stays with the question that it was first asked with, unless
  // schedules are named.
  Events GetCachedSortedScheduledEvents(const std::string& cacheId, int64_t now, CampaignType type,
                                        CampaignSubType subType, const ScheduleIds& validScheduleIds = {});
  std::optional<ScheduledEvent> GetScheduledEventForCampaignId(int64_t now, std::string_view campaignId,
                                                               CampaignType type, CampaignSubType subType);

  // --- about one campaign. What is no live event is always visible and open.
  bool IsCampaignActive(const CampaignPrototype& campaign, int64_t now);
  bool IsCampaignVisible(const CampaignPrototype& campaign, int64_t now);
  bool IsCampaignWithMapActive(const CampaignPrototype& campaign, std::string_view mapId, int64_t now);
  bool IsCampaignWithBattleIDActive(const CampaignPrototype& campaign, int64_t now,
                                    std::string_view scriptedBattleId);
  Schedule GetScheduleForCampaign(const CampaignPrototype& campaign, std::string_view mapId, int64_t now);
  // Until the map opens or closes; -1 if it never will.
  int64_t GetLeastLogicalTimeRemaining(const CampaignPrototype& campaign, std::string_view mapId,
                                       int64_t now);

 private:
  struct ScheduledEventsList {
    int64_t timeOffset;  // of the asker's time from the server's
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
  std::unordered_map<std::string, int64_t> _eventCheckExpireTimes;  // before which a schedule cannot change
  Listening _heard;
};
