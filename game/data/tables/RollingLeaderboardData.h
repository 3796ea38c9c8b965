#pragma once

#include "game/data/tables/IStaticData.h"

// A leaderboard that starts again in every cycle. Times are in seconds, in server time.
struct RollingLeaderboardDataEntry {
  std::string Key;
  AtLeast<0, int64_t> StartDate;
  AtLeast<0, int64_t> EndDate;
  AtLeast<1, int64_t> CycleLength;
  AtLeast<0, int64_t> InitialPoints;
  static void Describe(Type<RollingLeaderboardDataEntry>& type);
};

class RollingLeaderboardData : public StaticTable<std::vector<RollingLeaderboardDataEntry>> {
 public:
  const std::vector<RollingLeaderboardDataEntry>& GetEntries() const { return Rows(); }
};
