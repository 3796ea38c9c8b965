#include "game/data/tables/RollingLeaderboardData.h"

void RollingLeaderboardDataEntry::Describe(Type<RollingLeaderboardDataEntry>& type) {
  type.Field("key", &RollingLeaderboardDataEntry::Key);
  type.Field("startDate", &RollingLeaderboardDataEntry::StartDate);
  type.Field("endDate", &RollingLeaderboardDataEntry::EndDate);
  type.Field("cycleLength", &RollingLeaderboardDataEntry::CycleLength);
  type.Field("initialPoints", &RollingLeaderboardDataEntry::InitialPoints);
}
