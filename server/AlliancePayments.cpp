// Pays the members of an alliance for its missions.
#include "server/AllianceMissions.h"
#include "server/AlliancePoints.h"
#include "server/AllianceTimetable.h"
#include "server/Database.h"
#include "server/Feature.h"
#include "server/Inbox.h"

namespace {

Json::Value Fresh(int64_t mission, const std::string& alliance) {
  return Json::Value::Object({{"Mission", mission},
                              {"Alliance", alliance},
                              {"Claimed", Json::Value::Array()},
                              {"Paid", 0},
                              {"Seen", false}});
}

void SendReward(const Call& call, const std::string& id, const char* text, const Json::Value& rewards) {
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
              0);
}

// How many goals this many points reach. Goals follow one another.
int32_t Reached(const Json::Value& goals, int64_t points) {
  int32_t reached = 0;
  while (reached < goals.Size() && (points -= goals[reached]["target"].AsLong()) >= 0) ++reached;
  return reached;
}

// Pays the player for the goals that the alliance has reached, if the player has helped.
void PayForGoals(const Call& call, const AlliancePoints& points) {
  const Json::Value state = AllianceMissions::StateOf(call);
  const int64_t mission = state["Mission"].AsLong();
  const std::string alliance = state["Alliance"].Text();
  if (points.Stored(alliance, call.player.Id(), mission) == 0) return;
  const Json::Value goals = AllianceTimetable::Design(call)["CollectiveGoals"];
  const int32_t reached = Reached(goals, points.OfAll(alliance, mission));
  for (int32_t i = state["Paid"].AsInt(); i < reached; ++i) {
    state.SetItem("Paid", i + 1);
    SendReward(call, "alliance-goal-" + std::to_string(mission) + "-" + std::to_string(i),
               "alliance_letter_goal", goals[i]["rewards"]);
  }
}

// Pays for the player's own goals that were not collected in time. The screen no longer offers them.
void PayForOwnGoals(const Call& call, const AlliancePoints& points) {
  const Json::Value state = AllianceMissions::StateOf(call);
  const int64_t mission = state["Mission"].AsLong();
  const Json::Value goals = AllianceTimetable::Design(call)["IndividualGoals"];
  const int32_t reached = Reached(goals, points.Stored(state["Alliance"].Text(), call.player.Id(), mission));
  for (int32_t i = 0; i < reached; ++i) {
    if (!AllianceMissions::Claim(call, i)) continue;
    SendReward(call, "alliance-mine-" + std::to_string(mission) + "-" + std::to_string(i),
               "alliance_letter_mine", goals[i]["rewards"]);
  }
}

// The best three members of an alliance get an additional reward for each mission.
void PayForPlace(const Call& call, const AlliancePoints& points) {
  const Json::Value state = AllianceMissions::StateOf(call);
  const int64_t mission = state["Mission"].AsLong();
  const std::string alliance = state["Alliance"].Text();
  const Json::Value reward =
      points.RewardFor(points.Stored(alliance, call.player.Id(), mission), points.Helpers(alliance, mission));
  if (!reward.IsEmpty())
    SendReward(call, "alliance-place-" + std::to_string(mission), "alliance_letter_place", reward);
}

// Everybody who helped in any mission of a ranking is rewarded for the alliance's place in it.
void PayForRanking(const Call& call, const AlliancePoints& points) {
  const Json::Value state = AllianceMissions::StateOf(call);
  const int64_t mission = state["Mission"].AsLong();
  const std::string alliance = state["Alliance"].Text();
  const AllianceTimetable time(call);
  const int64_t first = time.FirstOfRanking(mission), last = time.LastOfRanking(mission);
  if (time.now <= last) return;
  const auto helped = call.database.One(
      "SELECT 1 FROM alliance_deeds WHERE alliance = ? AND account = ? AND mission BETWEEN ? AND ? LIMIT 1",
      {alliance, call.player.Id(), first, last});
  if (!helped) return;
  const std::vector<AlliancePoints::Standing> standings = points.Standings(last);
  // If the alliance has been closed since then, its points still tell its place.
  const auto isOurPlace = [&, score = points.InRanking(alliance, last)](const auto& other) {
    return other.alliance == alliance || other.score < score;
  };
  const auto standing = std::ranges::find_if(standings, isOurPlace) - standings.begin();
  for (const Json::Value tier : AllianceTimetable::Design(call)["RankingRewards"].Elements()) {
    if (standing >= tier["UpTo"].AsLong()) continue;
    return SendReward(call, "alliance-ranking-" + std::to_string(first), "alliance_letter_ranking",
                      tier["Rewards"]);
  }
}

void CatchUp(Call& call) {
  if (AllianceTimetable::Design(call).IsNull()) return;
  Alliances alliances(call);
  const AlliancePoints points(call, alliances);
  const std::string alliance = alliances.Mine().alliance;
  const int64_t now = AllianceTimetable(call).now;
  const Json::Value state = AllianceMissions::StateOf(call);
  const bool isOver = state["Mission"].AsLong() != now;
  // Whoever had left may have been taken in again before that mission's end.
  if (isOver && state["Alliance"].IsEmpty()) state.SetItem("Alliance", alliance);
  const bool wasMember = !state["Alliance"].IsEmpty();
  if (wasMember) PayForGoals(call, points);
  if (!isOver && state["Alliance"].Text() == alliance) return;
  if (wasMember) PayForOwnGoals(call, points);
  // Only this changes, so that a player who leaves and comes back cannot collect the same rewards twice.
  if (!isOver) return state.SetItem("Alliance", alliance);
  if (wasMember) {
    PayForPlace(call, points);
    PayForRanking(call, points);
  }
  for (const auto& [name, value] : Fresh(now, alliance).Members()) state.SetItem(name, value);
}

bool Counts(const Player::Deed& deed, const Json::Value& mission) {
  const std::string wanted = mission["BattleConditionType"].Text();
  const std::string_view type = deed.details["CampaignType"].View();
  return deed.what == "BattleWon" && (wanted == "None" || type == (wanted == "PvE" ? "Normal" : wanted));
}

// Missions of the story count the required heroes on heroic maps only.
bool WantsHeroes(const Player::Deed& deed, const Json::Value& mission) {
  return mission["BattleConditionType"].View() != "PvE" || deed.details["Mode"].View() == "Heroic";
}

void Count(Call& call, const std::vector<Player::Deed>& deeds) {
  const std::string alliance = AllianceMissions::StateOf(call)["Alliance"].Text();
  if (alliance.empty()) return;
  const int64_t now = AllianceTimetable(call).now;
  const Json::Value mission = AllianceTimetable::MissionAt(call, now);
  int64_t gained = 0;
  for (const Player::Deed& deed : deeds) {
    if (!Counts(deed, mission)) continue;
    int64_t worth = mission["Points"].AsLong();
    for (const Json::Value hero : deed.details["Heroes"].Elements()) {
      if (!WantsHeroes(deed, mission)) break;
      const int32_t wanted = IndexOf(mission["RequiredCharacters"], hero["ProtoID"].View());
      if (wanted >= 0) worth += mission["CharactersPoints"][wanted].AsLong();
    }
    gained += worth * deed.times;
  }
  if (gained == 0) return;
  Alliances alliances(call);
  const AlliancePoints points(call, alliances);
  points.Add(alliance, call.player.Id(), now, gained);
  alliances.Contribute(gained);
  PayForGoals(call, points);
}

const Feature feature({.name = "AllianceMissions",
                       .tables = {R"(CREATE TABLE IF NOT EXISTS alliance_deeds (
                                       alliance TEXT, account TEXT, mission INTEGER, points INTEGER,
                                       PRIMARY KEY (alliance, account, mission)))"},
                       .catchUp = CatchUp,
                       .count = Count});

}  // namespace
