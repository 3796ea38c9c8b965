// The opponents that the player can fight in the arena, and the attacks on the player.
#include "server/Arena.h"
#include "server/ArenaLog.h"
#include "server/Rivals.h"

namespace {

constexpr int32_t matchesInAList = 5;

Json::Value ListFor(const Call& call, const std::string& event) {
  const Json::Value state = Arena::StateOf(call, event);
  const ArenaBoard board(call, event);
  const ArenaBoard::Place place = board.PlaceOf(call.player.Id());
  for (const Json::Value match : state["Matches"].Elements()) {
    const ArenaBoard::Place theirs = board.PlaceOf(match["battleInstance"]["DefenderUserID"].View());
    match.SetItem("opponentTrophies", theirs.score);
    match.SetItem("Rank", theirs.rank);
  }
  return Json::Value::Object({{"matches", state["Matches"]},
                              {"streak", state["Streak"]},
                              {"expires", board.End()},
                              {"rank", place.rank},
                              {"trophyCount", place.score}});
}

// Empty for players who are new in this cycle: the client shows them the rules, then asks for a list.
Json::Value GetMatchData(Call& call) {
  return ListFor(call, Arena::EventOf(call));
}

Json::Value MatchAgainst(const Call& call, const Json::Value& card) {
  const Json::Value battle = Arena::BattleAgainst(call.content, call.body["eventId"].Text(), card);
  const Json::Value match = Arena::OfferFor(call, battle);
  match.SetItem("cleared", false);
  match.SetItem("battleInstance", battle);
  return match;
}

// The first list of a cycle is free, and so is the next one after all opponents have been beaten. Otherwise a
// new list has its price, and the streak is lost.
Json::Value GetNewMatchList(Call& call) {
  const std::string event = Arena::EventOf(call);
  const Json::Value state = Arena::StateOf(call, event), matches = Json::Value::Array();
  Json::Value rewards = Json::Value::Array();
  if (Arena::IsAllWon(state)) {
    rewards = call.player.GrantLoot(Arena::rewardOfAStreak);
  } else if (!state["Matches"].IsEmpty()) {
    call.Pay(Arena::PriceOf(call, state["Matches"][0]["battleInstance"], "findTargetsCost"));
    state.SetItem("Streak", 0);
  }
  const ArenaBoard board(call, event);
  const int64_t strength = StrengthOf(call.content, Arena::StrongestTeam(call.player, event));
  for (const Json::Value& card : board.Opponents(strength, matchesInAList, state["Matches"]))
    matches.Append(MatchAgainst(call, card));
  state.SetItem("Matches", matches);
  const Json::Value list = ListFor(call, event);
  list.SetItem("rewards", rewards);
  return list;
}

Json::Value StartBattle(Call& call) {
  const std::string event = Arena::EventOf(call), id = call.body["battleInstanceId"].Text();
  for (const Json::Value match : Arena::StateOf(call, event)["Matches"].Elements()) {
    if (match["battleInstance"]["ID"].View() != id) continue;
    if (match["cleared"].AsBoolean()) throw Refusal("This opponent has been beaten");
    return Arena::Start(call, match["battleInstance"], match, "startBattleCost");
  }
  throw Refusal("This opponent is gone");
}

Json::Value GetBattleLogData(Call& call) {
  return ArenaLog::Of(call, Arena::EventOf(call));
}

Json::Value StartRevenge(Call& call) {
  Arena::EventOf(call);
  const Json::Value attack = ArenaLog::Attack(call, call.body["battleInstanceId"].Text());
  if (!attack["Defeated"].AsBoolean() || attack["RevengeAttempted"].AsBoolean())
    throw Refusal("There is nothing to avenge");
  return Arena::Start(call, attack["RevengeBattleInstance"], attack["RevengeOffer"], "revengeCost");
}

const Controller matches("PvPMatchController", {{"GetMatchData", GetMatchData},
                                                {"GetNewMatchList", GetNewMatchList},
                                                {"StartBattle", StartBattle},
                                                {"GetBattleLogData", GetBattleLogData}});
const Controller revenge("BattleLogController", {{"StartRevenge", StartRevenge}});

}  // namespace
