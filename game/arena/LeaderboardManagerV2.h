#pragma once

#include "engine/base/Tracked.h"
#include "json/Value.h"

// A finished leaderboard with a reward that the player can collect.
struct LeaderboardCollectible {
  std::string id;
  std::string name;  // a text id
  int64_t userRank = 0;
  int64_t count = 0;  // how many players have a rank in it
  bool eligible = false;
  Json::Value rewards;
};

// The player's ranks on the leaderboards. Rewards of finished leaderboards are collected in the inbox.
class LeaderboardManagerV2 final : public Tracked {
 public:
  static constexpr const char* LeaderboardController = "LeaderboardController";
  static constexpr const char* ClaimRewardAction = "ClaimReward";

  void Load(const Json::Value& standings);
  void Teardown();

  const std::vector<std::string>& GetCurrentLeaderboard() const { return _currentLeaderboard; }  // ids
  bool CanCollect() const { return !_collectibles.empty(); }
  const LeaderboardCollectible* GetCollectible() const;  // the first; null if there is none

  // The points that the player has just gained, by leaderboard.
  void UpdateLeaderboardDelta(const Json::Value& gains);

  static std::string GetRankPercentile(int64_t rank, int64_t count);  // "Top 5%"

 private:
  std::vector<LeaderboardCollectible> _collectibles;
  std::vector<std::string> _currentLeaderboard;
};
