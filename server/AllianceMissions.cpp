#include "server/AllianceMissions.h"

#include "server/AlliancePoints.h"
#include "server/AllianceTimetable.h"

namespace {

// Adds the progress of each goal. Goals follow one another, so the points fill them in order.
Json::Value GoalsWith(const Json::Value& goals, int64_t points, const Json::Value& mission) {
  const Json::Value shown = Json::Value::Array();
  for (const Json::Value design : goals.Elements()) {
    const Json::Value goal = Json::Factory::Clone(design);
    const int64_t share = std::clamp<int64_t>(points, 0, goal["target"].AsLong());
    points -= share;
    goal.SetItem("progress", static_cast<int32_t>(share));
    goal.SetItem("points", mission["Points"]);
    goal.SetItem("charactersPoints", mission["CharactersPoints"]);
    shown.Append(goal);
  }
  return shown;
}

// The client shows the last goal of this list, so the list must end with the current one.
Json::Value UpToCurrent(const Json::Value& goals) {
  const Json::Value shown = Json::Value::Array();
  for (const Json::Value goal : goals.Elements()) {
    shown.Append(goal);
    if (goal["progress"].AsInt() < goal["target"].AsInt()) break;
  }
  return shown;
}

}  // namespace

Json::Value AllianceMissions::StateOf(const Call& call) {
  return call.player.Hidden("AllianceMission");
}

Json::Value AllianceMissions::Info(const Call& call, Alliances& alliances) {
  const std::string alliance = alliances.Mine().alliance;
  if (alliance.empty() || AllianceTimetable::Design(call).IsNull()) return Json::Value::Object();
  const AllianceTimetable time(call);
  const Json::Value mission = AllianceTimetable::MissionAt(call, time.now),
                    next = AllianceTimetable::MissionAt(call, time.now + 1);
  const Json::Value state = StateOf(call);
  const bool isUnderWay = state["Mission"].AsLong() == time.now && state["Alliance"].Text() == alliance;
  const AlliancePoints points(call, alliances);
  const int64_t mine = points.Stored(alliance, call.player.Id(), time.now);
  const Json::Value together = GoalsWith(AllianceTimetable::Design(call)["CollectiveGoals"],
                                         points.OfAll(alliance, time.now), mission);
  // What the player has been paid for in another alliance is not paid again.
  const int32_t paid = isUnderWay ? std::min(state["Paid"].AsInt(), together.Size()) : 0;
  for (int32_t i = 0; i < paid; ++i) together[i].SetItem("rewards", Json::Value::Array());
  const Json::Value current = Json::Value::Object(
      {{"ID", mission["ID"]},
       {"Name", mission["Name"]},
       {"Description", mission["Description"]},
       {"EndTime", time.Begin(time.now + 1)},
       {"BattleConditionType", mission["BattleConditionType"]},
       {"HasSeenMission", isUnderWay && state["Seen"].AsBoolean()},
       {"ClaimedGoals", isUnderWay ? state["Claimed"] : Json::Value::Array()},
       {"CollectiveGoals", UpToCurrent(together)},
       {"IndividualGoals", GoalsWith(AllianceTimetable::Design(call)["IndividualGoals"], mine, mission)},
       {"RequiredCharacters", mission["RequiredCharacters"]}});
  return Json::Value::Object(
      {{"currentMission", current},
       {"nextMission", Json::Value::Object({{"Name", next["Name"]},
                                            {"Description", next["Description"]},
                                            {"StartTime", time.Begin(time.now + 1)},
                                            {"RequiredCharacters", next["RequiredCharacters"]}})},
       {"memberList", alliances.Ranks(alliance)}});
}

Json::Value AllianceMissions::Contributors(const Call& call, Alliances& alliances) {
  const AlliancePoints points(call, alliances);
  const auto helpers = points.Helpers(alliances.Mine().alliance, AllianceTimetable(call).now);
  const Json::Value board = Json::Value::Array(), rewards = Json::Value::Array();
  for (const AlliancePoints::Helper& helper : helpers) {
    board.Append(Json::Value::Object(
        {{"data", alliances.UserOf(helper.account)}, {"score", helper.points}, {"rank", board.Size() + 1}}));
    rewards.Append(points.RewardFor(helper.points, helpers));
  }
  return Json::Value::Object({{"leaderboard", board}, {"rewards", rewards}, {"rewardsAreScaled", false}});
}

Json::Value AllianceMissions::Ranking(const Call& call, Alliances& alliances) {
  constexpr int32_t mostRows = 50;
  const std::string mine = alliances.Mine().alliance;
  const AllianceTimetable time(call);
  const Json::Value ranking = Json::Value::Array();
  const Json::Value reply =
      Json::Value::Object({{"leaderboardRewards", AllianceTimetable::Design(call)["RankingRewards"]},
                           {"endTime", time.EndOfRanking()},
                           {"alliancesRanking", ranking}});
  int32_t rank = 0;
  for (const AlliancePoints::Standing& standing : AlliancePoints(call, alliances).Standings(time.now)) {
    ++rank;
    const auto score = static_cast<int32_t>(standing.score);
    if (standing.alliance == mine) {
      reply.SetItem("allianceScore", score);
      reply.SetItem("allianceRank", rank);
    }
    if (rank > mostRows) continue;
    const Json::Value info = alliances.Info(standing.alliance);
    ranking.Append(Json::Value::Object(
        {{"Name", info["name"]}, {"Rank", rank}, {"Score", score}, {"Emblem", info["data"]["emblem"]}}));
  }
  return reply;
}

void AllianceMissions::Collect(Call& call, int32_t goal) {
  Alliances alliances(call);
  const Json::Value mission = Info(call, alliances)["currentMission"], goals = mission["IndividualGoals"];
  // If the last mission is over, its uncollected rewards have just been sent by letter.
  if (call.body["MissionId"].Or(mission["ID"]).Text() != mission["ID"].View())
    throw Refusal("tf_alliance_mission_over");
  if (!Claim(call, goal)) throw Refusal("tf_alliance_goal_collected");
  if (goal >= goals.Size() || goals[goal]["progress"].AsInt() < goals[goal]["target"].AsInt())
    throw Refusal("tf_alliance_goal_not_reached");
  for (const Json::Value reward : goals[goal]["rewards"].Elements()) call.player.Grant(reward);
}

bool AllianceMissions::Claim(const Call& call, int32_t goal) {
  const Json::Value claimed = StateOf(call)["Claimed"];
  for (const Json::Value known : claimed.Elements()) {
    if (known.AsInt() == goal) return false;
  }
  claimed.Append(goal);
  return true;
}

void AllianceMissions::MarkAsSeen(const Call& call) {
  StateOf(call).SetItem("Seen", true);
}
