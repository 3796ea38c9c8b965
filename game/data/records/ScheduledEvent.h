#pragma once

#include "game/data/records/CampaignPrototype.h"

// One occurrence of a live event, in server time.
struct ScheduledEvent {
  std::string OwningScheduleId;
  int64_t StartTime = 0;
  int64_t Duration = 0;
  std::shared_ptr<const CampaignPrototype> Campaign;
  CampaignMap Map;

  int64_t EndTime() const { return StartTime + Duration; }
  bool IsEventOpen(int64_t now) const { return StartTime <= now && now < EndTime(); }
  bool BelongsToPast(int64_t now) const { return now >= EndTime(); }
  int64_t GetTimeUntilStart(int64_t now) const { return std::max<int64_t>(StartTime - now, 0); }
  int64_t GetTimeUntilEnd(int64_t now) const { return std::max<int64_t>(EndTime() - now, 0); }
  int64_t GetTimeRemainingForCurrentState(int64_t now) const {
    return now < StartTime ? GetTimeUntilStart(now) : GetTimeUntilEnd(now);
  }

  // For lists that start with the greatest. Open events come first, and then those that change soonest, or
  // those with the higher order.
  static int TimeSortComparer(const ScheduledEvent& a, const ScheduledEvent& b);
  static int OrderSortComparer(const ScheduledEvent& a, const ScheduledEvent& b);
};
