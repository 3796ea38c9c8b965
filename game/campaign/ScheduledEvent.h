#pragma once

#include "game/data/records/CampaignPrototype.h"

// One occurrence of a live event, in server time.
// later: how long it still takes, how events are sorted, and their JSON
struct ScheduledEvent {
  std::string OwningScheduleId;
  int64_t StartTime = 0;
  int64_t Duration = 0;
  std::shared_ptr<const CampaignPrototype> Campaign;
  CampaignMap Map;

  int64_t EndTime() const { return StartTime + Duration; }
  bool IsEventOpen(int64_t now) const { return StartTime <= now && now < EndTime(); }
};
