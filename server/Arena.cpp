#include "server/Arena.h"

#include "server/ArenaLog.h"
#include "server/ArenaPoints.h"
#include "server/BattleConditions.h"
#include "server/Campaigns.h"
#include "server/Database.h"
#include "server/Escrow.h"
#include "server/LiveEvents.h"
#include "server/Rivals.h"
#include "server/Text.h"

namespace {

constexpr int32_t pointsLost = 5, pointsOfABonusHero = 3;
constexpr const char* trophies = "proto_currency_victorypoints";

int64_t TrophiesIn(const Json::Value& rewards) {
  for (const Json::Value reward : rewards.Elements()) {
    if (reward["ID"].View() == trophies) return reward["Amount"].AsLong();
  }
  return 0;
}

// Extra trophies for the audience's favorites of the day on which the battle starts.
int32_t PointsOfFavorites(const Call& call, const Json::Value& battle, const Json::Value& heroes) {
  const std::vector<std::string> favorites =
      ArenaPoints::BonusHeroes(call.player, battle["PvPEvent"].View(), call.now / secondsPerDay);
  int32_t points = 0;
  for (const Json::Value hero : heroes.Elements())
    points += std::ranges::count(favorites, hero["ProtoID"].Text()) > 0 ? pointsOfABonusHero : 0;
  return points;
}

// Grants everything except the trophies, which are only kept on the board.
Json::Value GrantOffer(const Call& call, const Json::Value& battle) {
  const int64_t xp = BattleRecord(call.content, battle["ScriptedBattle"].Text())["XP"].AsLong();
  const Json::Value rewards = call.player.GrantPrize(xp, "");
  for (const Json::Value reward : battle["Offer"]["rewards"].Elements()) {
    if (reward["ID"].View() == trophies) continue;
    call.player.Grant(reward);
    rewards.Append(reward);
  }
  return rewards;
}

void CloseMatch(const Call& call, const std::string& event, const Json::Value& battle, bool won) {
  const Json::Value state = Arena::StateOf(call, event);
  state.SetItem("Streak", won ? state["Streak"].AsInt() + 1 : 0);
  for (const Json::Value match : state["Matches"].Elements()) {
    if (match["battleInstance"]["ID"].View() != battle["ID"].View()) continue;
    match.SetItem("cleared", won);
    if (!won) match["battleInstance"].SetItem("ID", RandomText());  // the next try is another battle
  }
  if (const Json::Value attack = ArenaLog::Attack(call, battle["ID"].Text()); !attack.IsNull()) {
    attack.SetItem("RevengeAttempted", true);
    attack.SetItem("RevengeWon", won);
    call.database.Run("UPDATE arena_attacks SET entry = ? WHERE battle = ?",
                      {WriteJson(attack), battle["ID"].View()});
  }
}

const Fights::Kind kind("PvPBattle", &Arena::Finish);

}  // namespace

std::string Arena::EventOf(Call& call) {
  const std::string event = call.body["eventId"].Text();
  // Record would also accept other spellings, but each would have a board and rewards of its own.
  const Json::Value design = call.content.Records("PvPEventData")[event];
  if (design.IsNull()) throw Refusal("There is no such tournament");
  if (!LiveEvents::IsOn(call.player, design["campaignId"].View())) throw Refusal("This tournament is over");
  Fights::EndLeft(call);
  const ArenaBoard board(call, event);
  board.Join(call.player.Id());
  call.player.Hidden("ArenaVisit").SetItem("Event", event);
  ArenaLog::LetRivalsAttack(call, event);
  ShowTrophies(call.player, board.ScoreOf(call.player.Id()));
  return event;
}

Json::Value Arena::StateOf(const Call& call, const std::string& event) {
  const Json::Value events = call.player.Hidden("Arena");
  if (!events.Has(event)) {
    events.SetItem(event, Json::Value::Object({{"Cycle", ArenaBoard::CycleAt(call.content, call.now)},
                                               {"Matches", Json::Value::Array()},
                                               {"Streak", 0},
                                               {"AttackedUntil", call.now}}));
  }
  return events[event];
}

bool Arena::IsAllWon(const Json::Value& state) {
  for (const Json::Value match : state["Matches"].Elements()) {
    if (!match["cleared"].AsBoolean()) return false;
  }
  return !state["Matches"].IsEmpty();
}

Json::Value Arena::Trophies(int64_t amount) {
  return Json::Value::Object({{"ID", trophies}, {"Type", "Currency"}, {"Amount", amount}, {"Rank", 0}});
}

void Arena::ShowTrophies(const Player& player, int64_t amount) {
  player.Data()["Currencies"].SetItem("VictoryPoints", amount);
}

Json::Value Arena::BattleAgainst(const Content& content, const std::string& event, const Json::Value& card) {
  const Json::Value design = content.Record("PvPEventData", event);
  const Json::Value maps = content.Record("Campaign", design["campaignId"].View())["Maps"];
  const std::string map = maps.IsEmpty() ? "" : maps[0]["MapID"].Text();
  const Json::Value battles = content.Record("Map", map)["Nodes"]["1"]["Battles"];

  const Json::Value places = Json::Value::Array(), defenders = Json::Value::Array();
  for (const Json::Value hero : card["Characters"].Elements()) {
    defenders.Append(Json::Value::Object({{"CharacterID", hero["ID"]}, {"SlotID", 4 + defenders.Size()}}));
    places.Append(hero["ID"]);
  }
  const std::string id = RandomText();
  return Json::Value::Object(
      {{"ID", id},
       {"PvPEvent", event},
       {"ScriptedBattle", battles.IsEmpty() ? "" : battles[0].Text()},
       {"CampaignId", design["campaignId"]},
       {"MapId", map},
       {"NodeId", "1"},
       {"MatchmakingBand", design["matchmakingId"]},
       {"DefenderUserID", card["userID"]},
       {"DefenderUserName", card["userName"]},
       {"DefenderLevel", card["Level"]},
       {"DefenderCharacterData", card["Characters"]},
       {"DefenderSuperteam", Json::Value::Object({{"Heroes", places}})},
       {"Encounters", Json::Value::Array({Json::Value::Object({{"Defenders", defenders}})})},
       {"IsNPC", false},
       {"IsPVP", true},
       {"BattleReplayDataID", id}});
}

Json::Value Arena::StrongestTeam(const Player& player, std::string_view id) {
  std::vector<std::pair<int64_t, Json::Value>> heroes;
  for (const Json::Value hero : player.User()["CharacterData"]["OwnedCharacters"].Elements())
    heroes.emplace_back(StrengthOf(player.Design(), Json::Value::Array({hero})), hero);
  std::ranges::stable_sort(heroes, std::greater<>(), [](const auto& one) { return one.first; });

  // A hero who would break one more of the conditions is left out.
  const Json::Value team = Json::Value::Array();
  size_t unmet = UnmetBy(player, id, team).size();
  for (const auto& [strength, hero] : heroes) {
    if (team.Size() == Player::placesInATeam) break;
    team.Append(hero);
    const size_t remaining = UnmetBy(player, id, team).size();
    if (remaining > unmet) {
      team.Remove(team.Size() - 1);
    } else {
      unmet = remaining;
    }
  }
  return team;
}

Json::Value Arena::OfferFor(const Call& call, const Json::Value& battle) {
  const Json::Value own = StrongestTeam(call.player, battle["PvPEvent"].View());
  const int32_t points = ArenaPoints::For(call.content, own, battle["DefenderCharacterData"]),
                star = points / 5;
  const Json::Value record = BattleRecord(call.content, battle["ScriptedBattle"].Text());
  const Json::Value rewards = PromiseOf(call.content, record["FirstRewardTable"].View());
  rewards.Append(Trophies(points));
  return Json::Value::Object({{"rewards", rewards}, {"bonusPoints", Json::Value::Array({star, star, star})}});
}

Json::Value Arena::PriceOf(const Call& call, const Json::Value& battle, const char* kind) {
  if (!call.content.Table("RuntimeVars")["USE_NEW_PVP_COST"].AsBoolean()) {
    const bool isList = std::string_view(kind) == "findTargetsCost";
    const std::string setting = isList ? "PvPMatchListRefreshCost" : "PvPMatchFightCost";
    return call.player.PriceOf(call.content.Setting(setting, "pvp_start_battle_3").View());
  }
  const std::string cost = BattleRecord(call.content, battle["ScriptedBattle"].Text())["Cost"].Text();
  const std::string own = cost + ":" + kind;
  const bool isFree = !call.content.Table("Costs").Has(own);  // as in the game
  return call.player.PriceOf(isFree ? "" : own);
}

Json::Value Arena::Start(Call& call, const Json::Value& offered, const Json::Value& offer, const char* kind) {
  Fights::EndLast(call);
  const Json::Value battle = Json::Factory::Clone(offered);
  const Player::Team team = call.player.TeamAt(call.body["superteamIndex"].Number(0, 1000));
  RequireConditions(call.player, battle["PvPEvent"].View(), team.heroes);
  const Json::Value price = PriceOf(call, battle, kind);
  // If a payment is still held, it was for an earlier start that never led into the battle.
  if (call.player.Hidden("Escrow").Has(battle["ID"].View())) Escrow::Refund(call.player, battle["ID"].Text());
  call.Pay(price);
  battle.SetItem("Offer", Json::Value::Object({{"rewards", offer["rewards"]},
                                               {"bonusPoints", offer["bonusPoints"]},
                                               {"heroBonus", PointsOfFavorites(call, battle, team.heroes)}}));
  battle.SetItem("AttackerCharacters", Json::Factory::Clone(team.heroes));
  battle.SetItem("AttackerSuperteam", Json::Value::Object({{"Heroes", Json::Factory::Clone(team.places)}}));
  Fights::Start(call, battle, price, "PvPBattle");
  return Json::Value::Object({{"battleInstance", battle}});
}

Json::Value VerdictOn(const Json::Value& battle, bool won, const Json::Value& rewards) {
  const BattlePlace place = {.battle = battle["ScriptedBattle"].Text(),
                             .campaign = battle["CampaignId"].Text(),
                             .map = battle["MapId"].Text(),
                             .node = battle["NodeId"].Text()};
  const Json::Value verdict = Fights::VerdictOn(place, won, rewards);
  verdict.SetItem("IsPVP", true);
  verdict.SetItem("MatchmakingBand", battle["MatchmakingBand"]);
  return verdict;
}

Json::Value Arena::Finish(Call& call, const Json::Value& battle, const Fights::Outcome& outcome) {
  const auto& [won, stars, results] = outcome;
  if (battle["PvPEvent"].IsEmpty()) return Conquer(call, battle, won);
  const std::string event = battle["PvPEvent"].Text(), opponent = battle["DefenderUserID"].Text();
  const std::string& self = call.player.Id();
  const Json::Value attackers = battle["AttackerCharacters"], offer = battle["Offer"];
  const ArenaBoard board(call, event);
  StateOf(call, event);
  board.Join(self);

  const int64_t points = TrophiesIn(offer["rewards"]);
  int64_t pointsOfStars = 0;
  for (int32_t star = 0; star < std::min(stars, offer["bonusPoints"].Size()); ++star)
    pointsOfStars += offer["bonusPoints"][star].AsLong();
  const int64_t bonus = won ? offer["heroBonus"].AsLong() : 0;

  const ArenaBoard::Place before = board.PlaceOf(self);
  const int64_t theirsBefore = board.ScoreOf(opponent);
  const int64_t gain = won ? points + pointsOfStars : -std::min(before.score, int64_t{pointsLost});
  const int64_t theirGain = won ? -std::min(theirsBefore, points / 2) : int64_t{ArenaPoints::forDefense};
  board.Add(self, gain + bonus);
  board.Add(opponent, theirGain);
  const ArenaBoard::Place after = board.PlaceOf(self);
  ShowTrophies(call.player, after.score);
  CloseMatch(call, event, battle, won);
  if (!Rivals::NumberOf(opponent)) {
    const Json::Value card = Json::Value::Object({{"userID", self},
                                                  {"userName", call.player.Name()},
                                                  {"Level", call.player.Level()},
                                                  {"Characters", attackers}});
    ArenaLog::Write(call, event, opponent, card, won, theirGain, call.now);
  }

  const Json::Value rewards = won ? GrantOffer(call, battle) : Json::Value::Array();
  const bool isPromoted = after.league > before.league;
  const Json::Value verdict = VerdictOn(battle, won, rewards);
  verdict.SetItem("AttackerVictoryPointCount", before.score + gain);
  verdict.SetItem("DefenderVictoryPointCount", theirsBefore + theirGain);
  verdict.SetItem("AttackerVictoryPointGain", gain);
  verdict.SetItem("DefenderVictoryPointGain", theirGain);
  verdict.SetItem("AttackerCharacterBonusPointGain", bonus);
  verdict.SetItem("AttackerVictoryPointBonusList", won ? offer["bonusPoints"] : Json::Value::Array());
  if (isPromoted) verdict.SetItem("NewLeagueName", board.Ladder()[after.league]["LocTitle"]);
  return verdict;
}
