#include "game/events/EventScheduleManager.h"

#include "game/cellar/ServerTime.h"
#include "game/cellar/Tally.h"
#include "game/cellar/TimeHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/events/EventUtils.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"
#include "json/StableInsertionSort.h"

namespace {

constexpr int64_t day = 86400;
constexpr int64_t cacheLife = 1800;

// Adds the occurrences of a schedule that overlap the time from `begin` to `end`, until one of the tallies
// has reached its limit.
void Collate(const EventSchedulePrototype& schedule, int64_t begin, int64_t end, Tally own, Tally& total,
             std::vector<ScheduledEvent>& events) {
  // The very first occurrence is announced however far away it is.
  const int64_t firstStart = schedule.FirstActiveEventStartTime();
  end = firstStart < end ? std::min(end, schedule.LastActiveEventEndTime()) : firstStart + 1;
  const InflatedTimingSequence& sequence = schedule.TimingSequence();
  const auto first = sequence.TryGetNextInterval(begin - schedule.TimeWindowStart, true);
  if (end <= begin || !first) return;

  int64_t start = schedule.TimeWindowStart + first->startTime;
  for (int64_t index = first->index; start < end && !own.Reached() && !total.Reached(); ++index) {
    const auto interval = sequence.GetInterval(index);
    if (!interval) return;
    if (interval->State) {
      events.push_back(
          {schedule.ID(), start, interval->Duration, schedule.Campaign(), *schedule.CampaignMap()});
      ++own;
      ++total;
    }
    start += interval->Duration;
  }
}

// When the event next opens or closes.
std::optional<int64_t> NextChange(const EventSchedulePrototype& schedule, int64_t now) {
  const int64_t from = std::max<int64_t>(now, schedule.TimeWindowStart);
  const auto current = schedule.TimingSequence().TryGetIntervalAt(from - schedule.TimeWindowStart);
  if (!current) return std::nullopt;
  if (!current->interval.State) return schedule.TryGetTimeOfNextState(from, true, false);
  return schedule.TimeWindowStart + current->startTime +
         (now == from ? current->interval.Duration.number : 0);
}

}  // namespace

void EventScheduleManager::Setup(const OstrelApp& app) {
  _app = &app;
  ForceUnlockAll = false;
  // The server's time has jumped.
  _heard.On(app.GetEventManager(), NetworkManager::ServerTimeDeltaChanged,
            {this, [this] { _eventCheckExpireTimes.clear(); }});
}

void EventScheduleManager::Teardown() {
  _heard.End();
  _app = nullptr;
  _allLiveEventSchedules.reset();
  _resultsCache.clear();
  _eventCheckExpireTimes.clear();
  _lastTimeChecked = 0;
}

const EventScheduleManager::Schedules& EventScheduleManager::AllLiveEventSchedules() {
  static const Schedules none;
  if (_allLiveEventSchedules) return *_allLiveEventSchedules;
  if (!_app || !_app->GetProtoDB().IsLoaded() || !_app->GetCharacterAttributeIndex().IsLoaded()) return none;

  Schedules& schedules = _allLiveEventSchedules.emplace();
  for (const std::string& id : _app->GetCharacterAttributeIndex().GetAllScheduleIDs()) {
    const Schedule schedule = _app->GetProtoDB().GetPrototype<EventSchedulePrototype>(id);
    if (schedule && schedule->Active && schedule->CampaignMap() && schedule->Campaign()->Visible) {
      schedules.push_back(schedule);
    }
  }
  return schedules;
}

int64_t EventScheduleManager::VisibleAt(const EventSchedulePrototype& schedule) const {
  return schedule.VisibleAt(_app->GetGlobalConfig().eventSettings.subsequentDaysToView);
}

// --- announcements

void EventScheduleManager::OnUpdate() {
  const int64_t now = ServerTime::Now;
  const Schedules& schedules = AllLiveEventSchedules();
  if (!_allLiveEventSchedules || now == _lastTimeChecked) return;
  EventManager& bus = _app->GetEventManager();

  bool switched = false;
  for (const Schedule& schedule : schedules) {
    if (now >= _eventCheckExpireTimes[schedule->ID()]) switched |= Announce(schedule, now);
  }
  if (switched) bus.QueueEvent(LiveEventScheduleRefreshRequiredMessage, schedules);

  _app->GetProfile().MapStateManager().ForeachMapStateExpiration([&](const std::string& mapId, int64_t time) {
    if (_lastTimeChecked < time && time <= now) bus.QueueEvent(LiveEventProgressResetMessage, mapId);
  });
  _lastTimeChecked = now;
}

// Announces what has changed since the last check. Returns whether the event has opened or closed.
bool EventScheduleManager::Announce(const Schedule& schedule, int64_t now) {
  EventManager& bus = _app->GetEventManager();
  if (const int64_t visibleAt = VisibleAt(*schedule); _lastTimeChecked < visibleAt && visibleAt <= now) {
    bus.QueueEvent(LiveEventBecameVisibleMessage, schedule);
    for (auto& [id, list] : _resultsCache) list.expires = 0;
  }
  // In the last second before an event ends for good, only its state shows that it is still running.
  const auto runsAt = [&schedule](int64_t time) {
    return schedule->IsSequenceActiveWithUpcomingActiveEventsAt(time) || schedule->GetSequenceStateAt(time);
  };
  const bool wasRunning = runsAt(_lastTimeChecked), isRunning = runsAt(now);
  if (!wasRunning && !isRunning) return false;

  if (!wasRunning) bus.QueueEvent(LiveEventScheduleActivatedMessage, schedule);
  const bool isOpen = schedule->GetSequenceStateAt(now);
  const bool switched = isOpen != schedule->GetSequenceStateAt(_lastTimeChecked);
  if (switched) bus.QueueEvent(isOpen ? LiveEventOpenedMessage : LiveEventClosedMessage, schedule);
  if (!isRunning) bus.QueueEvent(LiveEventScheduleDeactivatedMessage, schedule);

  if (const auto current = schedule->TimingSequence().TryGetIntervalAt(now - schedule->TimeWindowStart)) {
    _eventCheckExpireTimes[schedule->ID()] =
        schedule->TimeWindowStart + current->startTime + current->interval.Duration;
  }
  return switched;
}

// --- lists

EventScheduleManager::Events EventScheduleManager::GetScheduledEvents(int64_t now, CampaignType type,
                                                                      CampaignSubType subType,
                                                                      const ScheduleIds& validScheduleIds) {
  Events events;
  if (!_app) return events;
  const GlobalConfigManager::EventSettings& settings = _app->GetGlobalConfig().eventSettings;
  const int64_t end = TimeHelpers::GetMidnightFor(now + (settings.subsequentDaysToView + 1) * day);
  Tally total(settings.eventLimitTotal);
  for (const Schedule& schedule : AllLiveEventSchedules()) {
    if (schedule->Campaign()->Type != type || schedule->Campaign()->SubType != subType) continue;
    if (validScheduleIds && !validScheduleIds->contains(schedule->ID())) continue;
    if (VisibleAt(*schedule) <= now)
      Collate(*schedule, now, end, Tally(settings.eventLimitPerSchedule), total, events);
  }
  return events;
}

EventScheduleManager::Events EventScheduleManager::GetSortedScheduledEvents(
    int64_t now, CampaignType type, CampaignSubType subType, const ScheduleIds& validScheduleIds) {
  Events events = GetScheduledEvents(now, type, subType, validScheduleIds);
  StableInsertionSort(events, type == CampaignType::PvP ? &ScheduledEvent::OrderSortComparer
                                                        : &ScheduledEvent::TimeSortComparer);
  return events;
}

EventScheduleManager::Events EventScheduleManager::GetCachedSortedScheduledEvents(
    const std::string& cacheId, int64_t now, CampaignType type, CampaignSubType subType,
    const ScheduleIds& validScheduleIds) {
  if (validScheduleIds) _resultsCache.erase(cacheId);
  const ScheduledEventsList asked{now - ServerTime::Now, type, subType, validScheduleIds};
  ScheduledEventsList& list = _resultsCache.try_emplace(cacheId, asked).first->second;
  const int64_t time = ServerTime::Now + list.timeOffset;
  if (time >= list.expires || (!list.data.empty() && list.data.front().BelongsToPast(time))) {
    list.data = GetSortedScheduledEvents(time, list.type, list.subType, list.validScheduleIds);
    list.expires = time + cacheLife;
  }
  return list.data;
}

std::optional<ScheduledEvent> EventScheduleManager::GetScheduledEventForCampaignId(
    int64_t now, std::string_view campaignId, CampaignType type, CampaignSubType subType) {
  const std::string cacheId = EventUtils::CacheIdForCampaign(subType, type);
  for (const ScheduledEvent& event : GetCachedSortedScheduledEvents(cacheId, now, type, subType)) {
    if (event.Campaign->ProtoID == campaignId) return event;
  }
  return std::nullopt;
}

// --- one campaign

bool EventScheduleManager::IsAlwaysOpen(const CampaignPrototype& campaign) const {
  return ForceUnlockAll || campaign.Type != CampaignType::LiveEvent;
}

EventScheduleManager::Schedules EventScheduleManager::SchedulesOf(const CampaignPrototype& campaign) {
  if (campaign.Type != CampaignType::LiveEvent) return {};
  Schedules schedules = AllLiveEventSchedules();
  std::erase_if(schedules,
                [&](const Schedule& schedule) { return schedule->Campaign()->ProtoID != campaign.ProtoID; });
  return schedules;
}

bool EventScheduleManager::IsCampaignActive(const CampaignPrototype& campaign, int64_t now) {
  const auto isOpen = [&](const Schedule& schedule) { return schedule->GetSequenceStateAt(now); };
  return IsAlwaysOpen(campaign) || std::ranges::any_of(SchedulesOf(campaign), isOpen);
}

bool EventScheduleManager::IsCampaignVisible(const CampaignPrototype& campaign, int64_t now) {
  const auto isVisible = [&](const Schedule& schedule) {
    return VisibleAt(*schedule) <= now && now < schedule->LastActiveEventEndTime();
  };
  return IsAlwaysOpen(campaign) || std::ranges::any_of(SchedulesOf(campaign), isVisible);
}

bool EventScheduleManager::IsCampaignWithMapActive(const CampaignPrototype& campaign, std::string_view mapId,
                                                   int64_t now) {
  const auto isOpen = [&](const Schedule& schedule) {
    return schedule->ContainsMap(mapId) && schedule->GetSequenceStateAt(now);
  };
  return IsAlwaysOpen(campaign) || std::ranges::any_of(SchedulesOf(campaign), isOpen);
}

bool EventScheduleManager::IsCampaignWithBattleIDActive(const CampaignPrototype& campaign, int64_t now,
                                                        std::string_view scriptedBattleId) {
  if (IsAlwaysOpen(campaign)) return true;
  for (const Schedule& schedule : SchedulesOf(campaign)) {
    if (schedule->IsSequenceActiveAt(now) &&
        schedule->MapContainsNodeWithScriptedBattleID(_app->GetProtoDB(), scriptedBattleId)) {
      return schedule->GetSequenceStateAt(now);
    }
  }
  return false;
}

EventScheduleManager::Schedule EventScheduleManager::GetScheduleForCampaign(const CampaignPrototype& campaign,
                                                                            std::string_view mapId,
                                                                            int64_t now) {
  for (const Schedule& schedule : SchedulesOf(campaign)) {
    if (schedule->ContainsMap(mapId) && schedule->IsSequenceActiveAt(now)) return schedule;
  }
  return nullptr;
}

int64_t EventScheduleManager::GetLeastLogicalTimeRemaining(const CampaignPrototype& campaign,
                                                           std::string_view mapId, int64_t now) {
  int64_t least = -1;
  for (const Schedule& schedule : SchedulesOf(campaign)) {
    const std::optional<int64_t> change =
        schedule->ContainsMap(mapId) ? NextChange(*schedule, now) : std::nullopt;
    if (change && (least < 0 || *change - now < least)) least = *change - now;
  }
  return least;
}
