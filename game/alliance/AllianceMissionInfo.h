#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/data/records/Reward.h"

// Which battles count for a mission.
JSON_ENUM(AllianceMissionBattleType, None, PvE, PvP, LiveEvent);
JSON_ENUM(AllianceMissionGoalType, None, Individual, Collective, Next);

// A goal as it is shown. Goals follow one another in a chain, and count from its beginning.
struct AllianceMissionGoalInfo {
  std::string Name, Desc;
  AllianceMissionGoalType GoalType = AllianceMissionGoalType::None;
  int32_t ProgressCount = 0, TargetCount = 0;
  int32_t Index = -1;       // in its chain
  bool IsComplete = false;  // the whole chain is
  std::vector<Reward> Rewards;
  std::vector<std::string> RequiredCharacters;  // of the next mission only
  int32_t Points = 0;                           // for each battle
  std::vector<int32_t> CharactersPoints;        // and for each of the required heroes who took part

  bool IsReached() const { return !IsComplete && ProgressCount >= TargetCount; }
};

// What the player's alliance is busy with, and what comes next.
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
  std::vector<int32_t> ClaimedGoalIndices;  // of the player's own goals
  int64_t NextStartTime = 0;
};

std::vector<Reward> AllianceRewardsOf(const Json::Value& list);

// Who has given how much to the mission.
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
  std::vector<std::vector<Reward>> Rewards;  // by place
  bool RewardsAreScaled = false;
};

// The ranking of all alliances.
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
