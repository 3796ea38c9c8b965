#include "server/AllianceMissions.h"

namespace {

std::string Require(Alliances& alliances) {
  const std::string alliance = alliances.Mine().alliance;
  return alliance.empty() ? throw Refusal("tf_alliance_not_yours") : alliance;
}

Json::Value GetMissionInfo(Call& call) {
  Alliances alliances(call);
  Require(alliances);
  return AllianceMissions::Info(call, alliances);
}

Json::Value GetContributors(Call& call) {
  Alliances alliances(call);
  Require(alliances);
  return AllianceMissions::Contributors(call, alliances);
}

Json::Value GetRanking(Call& call) {
  Alliances alliances(call);
  Require(alliances);
  return AllianceMissions::Ranking(call, alliances);
}

Json::Value CollectMissionGoalReward(Call& call) {
  Alliances alliances(call);
  Require(alliances);
  AllianceMissions::Collect(call, call.body["GoalIndexToCollect"].Int());
  return Done();
}

Json::Value MarkSeenNewMission(Call& call) {
  AllianceMissions::MarkAsSeen(call);
  return Done();
}

const Controller missions("AllianceMissionController",
                          {{"GetMissionInfo", GetMissionInfo},
                           {"GetLeaderboardInfo", GetContributors, Reply::Plain},
                           {"CollectMissionGoalReward", CollectMissionGoalReward},
                           {"MarkSeenNewMission", MarkSeenNewMission, Reply::Plain}});
const Controller ranking("AllianceLeaderboardController", {{"GetLeaderboardInfo", GetRanking, Reply::Plain}});

}  // namespace
