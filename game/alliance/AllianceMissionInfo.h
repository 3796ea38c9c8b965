#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/data/records/Reward.h"

// Which battles count for a mission.
JSON_ENUM(AllianceMissionBattleType, None, PvE, PvP, LiveEvent);
JSON_ENUM(AllianceMissionGoalType, None, Individual, Collective, Next);

// A goal as the screen shows it. Goals form a chain, and the counts of each include those before it.
struct AllianceMissionGoalInfo {
  std::string Name, Desc;
  AllianceMissionGoalType GoalType = AllianceMissionGoalType::None;
  int32_t ProgressCount = 0, TargetCount = 0;
  int32_t Index = -1;       // within its chain
  bool IsComplete = false;  // true once the whole chain is complete
  std::vector<Reward> Rewards;
  std::vector<std::string> RequiredCharacters;  // only for the next mission
  int32_t Points = 0;                           // for each battle
  std::vector<int32_t> CharactersPoints;        // extra points for each required hero who took part

  bool IsReached() const { return !IsComplete && ProgressCount >= TargetCount; }
};

// The present mission of the player's alliance, and the next one.
struct AllianceMissionInfo {
  AllianceMissionInfo() = default;
  explicit AllianceMissionInfo(const Json::Value& reply);

  bool HasCurrentMission() const { return !Id.empty(); }
  bool IsGoalClaimed(int32_t index) const { return std::ranges::count(ClaimedGoalIndices, index) > 0; }

  std::string Id, Name, Desc;
  int64_t EndTime = 0;
  bool HasSeenNewMission = false;
  AllianceMissionBattleType Type = AllianceMissionBattleType::None;
  std::vector<std::string> RequiredCharacters;  // prototypes
  std::optional<AllianceMissionGoalInfo> IndividualGoal, CollectiveGoal, NextGoal;
  std::vector<int32_t> ClaimedGoalIndices;  // indexes of the player's own goals
  int64_t NextStartTime = 0;
};

std::vector<Reward> AllianceRewardsOf(const Json::Value& list);

// How much a player has contributed to the mission.
struct AllianceContributorEntry {
  std::string Username, UserId;
  int64_t CompletedActions = 0;
  int32_t Rank = 0;
  std::shared_ptr<CharacterInstance> Leader;
};
struct AllianceContributorsInfo {
  AllianceContributorsInfo() = default;
  explicit AllianceContributorsInfo(const Json::Value& reply);

  std::vector<AllianceContributorEntry> Contributors;
  std::vector<std::vector<Reward>> Rewards;  // by rank
  bool RewardsAreScaled = false;
};

// A line in the ranking of all alliances.
struct AllianceLeaderboardData {
  std::string AllianceName;
  AllianceEmblemData AllianceEmblem;
  int32_t AllianceRank = 0;
  int64_t LeaderboardPoints = 0;
  bool IsYourAlliance = false;
};
struct AllianceLeaderboardRewardsData {
  std::vector<Reward> Rewards;
  std::string Title;  // a text id
};
struct AllianceScoreRank {
  int32_t AllianceScore = 0, AllianceRank = 0;
};
