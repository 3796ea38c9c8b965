#include "server/AllianceMissions.h"

#include "server/Database.h"
#include "server/Feature.h"
#include "server/Inbox.h"

namespace {

constexpr int64_t secondsPerHour = 3600;

Json::Value Design(const Call& call) {
  return call.content.Table("AllianceMissions");
}

// Tasks are numbered since 1970, so that everybody has the same one.
class Timetable {
 public:
  explicit Timetable(const Call& call)
      : length(Design(call)["Hours"].AsLong() * secondsPerHour),
        now(length > 0 ? call.now / length : 0),
        _perRanking(Design(call)["MissionsInARanking"].AsLong()) {}

  int64_t Begin(int64_t number) const { return number * length; }
  int64_t FirstOfRanking(int64_t number) const { return number - number % _perRanking; }
  int64_t LastOfRanking(int64_t number) const { return FirstOfRanking(number) + _perRanking - 1; }
  int64_t EndOfRanking() const { return Begin(FirstOfRanking(now) + _perRanking); }

  const int64_t length, now;

 private:
  const int64_t _perRanking;
};

Json::Value MissionAt(const Call& call, int64_t number) {
  const Json::Value missions = Design(call)["Missions"];
  return missions[static_cast<int32_t>(number % missions.Size())];
}

// --- points

int64_t StoredPoints(const Call& call, const std::string& alliance, const std::string& account,
                     int64_t mission) {
  const auto points = call.database.One(
      "SELECT points FROM alliance_deeds WHERE alliance = ? AND account = ? AND mission = ?",
      {alliance, account, mission});
  return points ? std::stoll(*points) : 0;
}

int64_t PointsOf(const Call& call, Alliances& alliances, const std::string& alliance,
                 const std::string& account, int64_t mission) {
  const Timetable time(call);
  if (!alliances.IsRival(account)) return StoredPoints(call, alliance, account, mission);
  const int64_t from = std::max(time.Begin(mission), alliances.PlaceOf(account).active);
  const int64_t to = std::min(time.Begin(mission + 1), call.now);
  return std::max<int64_t>(to - from, 0) * alliances.ZealOf(account) / secondsPerDay;
}

// What is given stays with the alliance, whoever leaves it.
int64_t PointsOfAll(const Call& call, Alliances& alliances, const std::string& alliance, int64_t mission) {
  const auto given = call.database.One(
      "SELECT coalesce(sum(points), 0) FROM alliance_deeds WHERE alliance = ? AND mission = ?",
      {alliance, mission});
  int64_t sum = std::stoll(given.value());
  for (const std::string& member : alliances.Members(alliance)) {
    if (alliances.IsRival(member)) sum += PointsOf(call, alliances, alliance, member, mission);
  }
  return sum;
}

struct Standing {
  std::string alliance;
  int64_t score = 0;
};

// The best first.
std::vector<Standing> Standings(const Call& call, Alliances& alliances, int64_t lastMission) {
  std::vector<Standing> standings;
  for (const std::string& alliance : alliances.All()) {
    Standing standing{alliance};
    for (int64_t mission = Timetable(call).FirstOfRanking(lastMission); mission <= lastMission; ++mission)
      standing.score += PointsOfAll(call, alliances, alliance, mission);
    standings.push_back(standing);
  }
  std::ranges::stable_sort(standings, std::greater<>(), &Standing::score);
  return standings;
}

// How far the chain of goals has come: each shows its own share.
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

// The client shows the last goal of the alliance: those after the one under way are still to come.
Json::Value UpToCurrent(const Json::Value& goals) {
  const Json::Value shown = Json::Value::Array();
  for (const Json::Value goal : goals.Elements()) {
    shown.Append(goal);
    if (goal["progress"].AsInt() < goal["target"].AsInt()) break;
  }
  return shown;
}

// --- the player's part: {Mission, Alliance, Claimed, Paid, Seen}

Json::Value Fresh(int64_t mission, const std::string& alliance) {
  return Json::Value::Object({{"Mission", mission},
                              {"Alliance", alliance},
                              {"Claimed", Json::Value::Array()},
                              {"Paid", 0},
                              {"Seen", false}});
}

Json::Value State(const Call& call) {
  return call.player.Hidden("AllianceMission");
}

void SendReward(const Call& call, const std::string& id, const char* text, const Json::Value& rewards) {
  constexpr int64_t days = 30;
  Inbox::Send(call.player, id,
              Json::Value::Object({{"type", "ClaimableMessage"},
                                   {"priority", 2},
                                   {"localization", true},
                                   {"from", "alliance_letter_from"},
                                   {"subject", "alliance_letter_subject"},
                                   {"header", "alliance_letter_subject"},
                                   {"body", text},
                                   {"buttonLabel", "letter_take"},
                                   {"rewards", rewards}}),
              days);
}

// The goals that the alliance has reached pay everybody who has helped.
void PayForGoals(const Call& call, Alliances& alliances) {
  const Json::Value state = State(call);
  const int64_t mission = state["Mission"].AsLong();
  const std::string alliance = state["Alliance"].Text();
  if (StoredPoints(call, alliance, call.player.Id(), mission) == 0) return;
  const Json::Value goals = Design(call)["CollectiveGoals"];
  int64_t points = PointsOfAll(call, alliances, alliance, mission);
  for (int32_t i = 0; i < goals.Size(); ++i) {
    points -= goals[i]["target"].AsLong();
    if (points < 0) break;
    if (i < state["Paid"].AsInt()) continue;
    state.SetItem("Paid", i + 1);
    SendReward(call, "alliance-goal-" + std::to_string(mission) + "-" + std::to_string(i),
               "alliance_letter_goal", goals[i]["rewards"]);
  }
}

// The best three of an alliance get more for a mission.
void PayForPlace(const Call& call, Alliances& alliances) {
  const Json::Value state = State(call), places = Design(call)["ContributorRewards"];
  const int64_t mission = state["Mission"].AsLong();
  const std::string alliance = state["Alliance"].Text(), &me = call.player.Id();
  const int64_t mine = StoredPoints(call, alliance, me, mission);
  if (mine == 0) return;
  int32_t place = 0;
  for (const std::string& member : alliances.Members(alliance))
    place += member != me && PointsOf(call, alliances, alliance, member, mission) > mine;
  if (place < places.Size()) {
    SendReward(call, "alliance-place-" + std::to_string(mission), "alliance_letter_place", places[place]);
  }
}

// And everybody who has helped in any mission of a ranking gets what the alliance's place in it is worth.
void PayForRanking(const Call& call, Alliances& alliances) {
  const Json::Value state = State(call);
  const int64_t mission = state["Mission"].AsLong();
  const std::string alliance = state["Alliance"].Text();
  const Timetable time(call);
  const int64_t first = time.FirstOfRanking(mission), last = time.LastOfRanking(mission);
  if (time.now <= last) return;
  const auto helped = call.database.One(
      "SELECT 1 FROM alliance_deeds WHERE alliance = ? AND account = ? AND mission BETWEEN ? AND ? LIMIT 1",
      {alliance, call.player.Id(), first, last});
  if (!helped) return;
  const std::vector<Standing> standings = Standings(call, alliances, last);
  const auto standing = std::ranges::find(standings, alliance, &Standing::alliance) - standings.begin();
  for (const Json::Value tier : Design(call)["RankingRewards"].Elements()) {
    if (standing >= tier["UpTo"].AsLong()) continue;
    return SendReward(call, "alliance-ranking-" + std::to_string(first), "alliance_letter_ranking",
                      tier["Rewards"]);
  }
}

void CatchUp(Call& call) {
  if (Design(call).IsNull()) return;
  Alliances alliances(call);
  const std::string alliance = alliances.Mine().alliance;
  const int64_t now = Timetable(call).now;
  const Json::Value state = State(call);
  if (!state["Alliance"].IsEmpty()) PayForGoals(call, alliances);
  if (state["Mission"].AsLong() == now && state["Alliance"].Text() == alliance) return;
  // What was collected for a mission stays collected, also for who leaves and comes back.
  if (state["Mission"].AsLong() == now) return state.SetItem("Alliance", alliance);
  if (!state["Alliance"].IsEmpty()) {
    PayForPlace(call, alliances);
    PayForRanking(call, alliances);
  }
  for (const auto& [name, value] : Fresh(now, alliance).Members()) state.SetItem(name, value);
}

bool Counts(const Call& call, const Player::Deed& deed, const Json::Value& mission) {
  const std::string wanted = mission["BattleConditionType"].Text();
  const Json::Value campaign = call.content.Record("Campaign", deed.details["CampaignID"].View());
  const std::string type = campaign["Type"].Text();
  return deed.what == "BattleWon" && (wanted == "None" || type == (wanted == "PvE" ? "Normal" : wanted));
}

void Count(Call& call, const std::vector<Player::Deed>& deeds) {
  const std::string alliance = State(call)["Alliance"].Text();
  if (alliance.empty()) return;
  const int64_t now = Timetable(call).now;
  const Json::Value mission = MissionAt(call, now);
  int64_t points = 0;
  for (const Player::Deed& deed : deeds) {
    if (!Counts(call, deed, mission)) continue;
    int64_t worth = mission["Points"].AsLong();
    for (const Json::Value hero : deed.details["Heroes"].Elements()) {
      const int32_t wanted = IndexOf(mission["RequiredCharacters"], hero["ProtoID"].View());
      if (wanted >= 0) worth += mission["CharactersPoints"][wanted].AsLong();
    }
    points += worth * deed.times;
  }
  if (points == 0) return;
  call.database.Run(
      "INSERT INTO alliance_deeds VALUES (?1, ?2, ?3, ?4) ON CONFLICT DO UPDATE SET points = points + ?4",
      {alliance, call.player.Id(), now, points});
  Alliances alliances(call);
  alliances.Contribute(points);
  PayForGoals(call, alliances);
}

const Feature feature({.name = "AllianceMissions",
                       .tables = {R"(CREATE TABLE IF NOT EXISTS alliance_deeds (
                                       alliance TEXT, account TEXT, mission INTEGER, points INTEGER,
                                       PRIMARY KEY (alliance, account, mission)))"},
                       .catchUp = CatchUp,
                       .count = Count});

}  // namespace

Json::Value AllianceMissions::Info(const Call& call, Alliances& alliances) {
  const std::string alliance = alliances.Mine().alliance;
  if (alliance.empty() || Design(call).IsNull()) return Json::Value::Object();
  const Timetable time(call);
  const Json::Value mission = MissionAt(call, time.now), next = MissionAt(call, time.now + 1);
  const Json::Value state = State(call);
  const bool isUnderWay = state["Mission"].AsLong() == time.now && state["Alliance"].Text() == alliance;
  const int64_t mine = StoredPoints(call, alliance, call.player.Id(), time.now);
  const int64_t all = PointsOfAll(call, alliances, alliance, time.now);
  const Json::Value current = Json::Value::Object(
      {{"ID", mission["ID"]},
       {"Name", mission["Name"]},
       {"Description", mission["Description"]},
       {"EndTime", time.Begin(time.now + 1)},
       {"BattleConditionType", mission["BattleConditionType"]},
       {"HasSeenMission", isUnderWay && state["Seen"].AsBoolean()},
       {"ClaimedGoals", isUnderWay ? state["Claimed"] : Json::Value::Array()},
       {"CollectiveGoals", UpToCurrent(GoalsWith(Design(call)["CollectiveGoals"], all, mission))},
       {"IndividualGoals", GoalsWith(Design(call)["IndividualGoals"], mine, mission)},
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
  const std::string alliance = alliances.Mine().alliance;
  const int64_t now = Timetable(call).now;
  std::vector<std::pair<int64_t, std::string>> members;
  for (const std::string& member : alliances.Members(alliance))
    members.emplace_back(PointsOf(call, alliances, alliance, member, now), member);
  std::ranges::stable_sort(members, std::greater<>(), &std::pair<int64_t, std::string>::first);
  const Json::Value board = Json::Value::Array();
  for (const auto& [points, member] : members)
    board.Append(Json::Value::Object(
        {{"data", alliances.UserOf(member)}, {"score", points}, {"rank", board.Size() + 1}}));
  return Json::Value::Object(
      {{"leaderboard", board}, {"rewards", Design(call)["ContributorRewards"]}, {"rewardsAreScaled", false}});
}

Json::Value AllianceMissions::Ranking(const Call& call, Alliances& alliances) {
  constexpr int32_t mostRows = 50;
  const std::string mine = alliances.Mine().alliance;
  const Timetable time(call);
  const Json::Value ranking = Json::Value::Array();
  const Json::Value reply = Json::Value::Object({{"leaderboardRewards", Design(call)["RankingRewards"]},
                                                 {"endTime", time.EndOfRanking()},
                                                 {"alliancesRanking", ranking}});
  int32_t rank = 0;
  for (const Standing& standing : Standings(call, alliances, time.now)) {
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
  const Json::Value goals = Info(call, alliances)["currentMission"]["IndividualGoals"];
  const Json::Value claimed = State(call)["Claimed"];
  for (const Json::Value known : claimed.Elements()) {
    if (known.AsInt() == goal) throw Refusal("tf_alliance_goal_collected");
  }
  if (goal >= goals.Size() || goals[goal]["progress"].AsInt() < goals[goal]["target"].AsInt())
    throw Refusal("tf_alliance_goal_not_reached");
  for (const Json::Value reward : goals[goal]["rewards"].Elements()) call.player.Grant(reward);
  claimed.Append(goal);
}

void AllianceMissions::MarkAsSeen(const Call& call) {
  State(call).SetItem("Seen", true);
}
