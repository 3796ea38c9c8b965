#include "game/alliance/AllianceMissionInfo.h"

#include "engine/toolkit/TextBlock.h"
#include "game/common/App.h"
#include "game/profile/CharacterInstance.h"
#include "json/Converter.h"

std::vector<Reward> AllianceRewardsOf(const Json::Value& list) {
  std::vector<Reward> rewards;
  for (const Json::Value reward : list.Elements()) rewards.push_back(Reward::FromJson(reward));
  return rewards;
}

namespace {

AllianceMissionGoalInfo GoalOf(const Json::Value& json, const std::string& name, int32_t index,
                               int32_t prevTarget, AllianceMissionGoalType type) {
  AllianceMissionGoalInfo goal{.Name = name, .GoalType = type, .Index = index};
  const int32_t target = json["target"].AsInt();
  goal.Desc = T(json["description"].Text(), {{"1", std::to_string(target)}});
  goal.ProgressCount = prevTarget + json["progress"].AsInt();
  goal.TargetCount = prevTarget + target;
  goal.Rewards = AllianceRewardsOf(json["rewards"]);
  goal.Points = json["points"].AsInt();
  goal.CharactersPoints = Json::Converter::AsIntList(json["charactersPoints"]);
  return goal;
}

// Stands in for a chain that is complete.
AllianceMissionGoalInfo CompletedGoal(const std::string& name, const Json::Value& json, int32_t index,
                                      AllianceMissionGoalType type) {
  return {.Name = name,
          .Desc = T(json["description"].Text()),
          .GoalType = type,
          .Index = index,
          .IsComplete = true};
}

bool IsReached(const Json::Value& goal) {
  return goal["progress"].AsInt() >= goal["target"].AsInt();
}

// The last goal in the server's list.
std::optional<AllianceMissionGoalInfo> CollectiveGoalOf(const Json::Value& goals, const std::string& name) {
  constexpr auto type = AllianceMissionGoalType::Collective;
  if (goals.IsEmpty()) return std::nullopt;
  const int32_t last = goals.Size() - 1;
  int32_t before = 0;
  for (int32_t i = 0; i < last; ++i) before += goals[i]["target"].AsInt();
  return IsReached(goals[last]) ? CompletedGoal(name, goals[last], last, type)
                                : GoalOf(goals[last], name, last, before, type);
}

// The first goal that is not reached yet, or whose reward has not been collected.
std::optional<AllianceMissionGoalInfo> IndividualGoalOf(const Json::Value& goals, const std::string& name,
                                                        const AllianceMissionInfo& mission) {
  constexpr auto type = AllianceMissionGoalType::Individual;
  if (goals.IsEmpty()) return std::nullopt;
  int32_t before = 0;
  for (int32_t i = 0; i < goals.Size(); ++i) {
    if (!IsReached(goals[i]) || !mission.IsGoalClaimed(i)) {
      AllianceMissionGoalInfo goal = GoalOf(goals[i], name, i, before, type);
      if (mission.IsGoalClaimed(i)) goal.Rewards.clear();  // already paid in another alliance
      return goal;
    }
    before += goals[i]["target"].AsInt();
  }
  return CompletedGoal(name, goals[0], goals.Size() - 1, type);
}

}  // namespace

AllianceMissionInfo::AllianceMissionInfo(const Json::Value& reply) {
  if (const Json::Value now = reply["currentMission"]; !now.IsEmpty()) {
    Id = now["ID"].Text();
    Name = T(now["Name"].Text());
    Desc = T(now["Description"].Text());
    EndTime = now["EndTime"].AsLong();
    HasSeenNewMission = now["HasSeenMission"].AsBoolean();
    Type = Json::Converter::AsEnum<AllianceMissionBattleType>(now["BattleConditionType"]);
    RequiredCharacters = Json::Converter::AsStringList(now["RequiredCharacters"]);
    ClaimedGoalIndices = Json::Converter::AsIntList(now["ClaimedGoals"]);
    CollectiveGoal = CollectiveGoalOf(now["CollectiveGoals"], Name);
    IndividualGoal = IndividualGoalOf(now["IndividualGoals"], Name, *this);
  }
  if (const Json::Value next = reply["nextMission"]; !next.IsEmpty()) {
    NextStartTime = next["StartTime"].AsLong();
    NextGoal = AllianceMissionGoalInfo{
        .Name = T(next["Name"].Text()),
        .Desc = T(next["Description"].Text()),
        .GoalType = AllianceMissionGoalType::Next,
        .RequiredCharacters = Json::Converter::AsStringList(next["RequiredCharacters"])};
  }
}

AllianceContributorsInfo::AllianceContributorsInfo(const Json::Value& reply)
    : RewardsAreScaled(reply["rewardsAreScaled"].AsBoolean()) {
  for (const Json::Value entry : reply["leaderboard"].Elements()) {
    const Json::Value data = entry["data"];
    Contributors.push_back({.Username = TextBlock::StripMarkup(data["Name"].Text()),
                            .UserId = data["UserId"].Text(),
                            .CompletedActions = entry["score"].AsLong(),
                            .Rank = entry["rank"].AsInt(),
                            .Leader = AllianceHeroOf(data["Character"])});
  }
  if (Contributors.empty()) return;
  for (const Json::Value place : reply["rewards"].Elements()) Rewards.push_back(AllianceRewardsOf(place));
}
