#pragma once

#include "engine/base/Tracked.h"
#include "json/Value.h"

// A finished leaderboard whose reward waits for the player.
struct LeaderboardCollectible {
  std::string id;
  std::string name;  // a text id
  int64_t userRank = 0;
  int64_t count = 0;  // of all who have a rank there
  bool eligible = false;
  Json::Value rewards;
};

// How the player stands on the leaderboards. The inbox hands out what the finished ones owe him.
class LeaderboardManagerV2 final : public Tracked {
 public:
  static constexpr const char* LeaderboardController = "LeaderboardController";
  static constexpr const char* ClaimRewardAction = "ClaimReward";

  void Load(const Json::Value& standings);
  void Teardown();

  const std::vector<std::string>& GetCurrentLeaderboard() const { return _currentLeaderboard; }  // ids
  bool CanCollect() const { return !_collectibles.empty(); }
  const LeaderboardCollectible* GetCollectible() const;  // the first; null if there is none

  // Points by leaderboard that the player has just gained.
  void UpdateLeaderboardDelta(const Json::Value& gains);

  static std::string GetRankPercentile(int64_t rank, int64_t count);  // "Top 5%"

 private:
  std::vector<LeaderboardCollectible> _collectibles;
  std::vector<std::string> _currentLeaderboard;
};
