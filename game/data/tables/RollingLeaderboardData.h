#pragma once

#include "game/data/tables/IStaticData.h"

// A leaderboard that starts anew every cycle. Times are in seconds of the server's clock.
struct RollingLeaderboardDataEntry {
  std::string Key;
  int64_t StartDate = 0;
  int64_t EndDate = 0;
  int64_t CycleLength = 0;
  int64_t InitialPoints = 0;
  static void Describe(Type<RollingLeaderboardDataEntry>& type);
};

class RollingLeaderboardData : public StaticTable<std::vector<RollingLeaderboardDataEntry>> {
 public:
  const std::vector<RollingLeaderboardDataEntry>& GetEntries() const { return Rows(); }
};
