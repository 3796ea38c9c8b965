#include "server/Arena.h"

#include "json/Parser.h"
#include "server/BattleConditions.h"
#include "server/Campaigns.h"
#include "server/Database.h"
#include "server/Escrow.h"
#include "server/Feature.h"
#include "server/Inbox.h"
#include "server/LiveEvents.h"
#include "server/Rivals.h"
#include "server/Text.h"

namespace {

constexpr const char* trophies = "proto_currency_victorypoints";
constexpr int32_t leastPoints = 10, mostPoints = 40;  // for a victory, by the opponent's strength
constexpr int32_t pointsLost = 5, pointsForDefense = 10, pointsOfABonusHero = 3;
constexpr int32_t mostAttacks = 30;  // that a log remembers

Json::Value RewardIn(std::string_view currency, int64_t amount) {
  return Json::Value::Object({{"ID", currency}, {"Type", "Currency"}, {"Amount", amount}, {"Rank", 0}});
}

// The purse shows the trophies of the event that the player was in last.
void ShowTrophies(const Player& player, int64_t amount) {
  player.Data()["Currencies"].SetItem("VictoryPoints", amount);
}

int32_t PointsFor(const Call& call, const Json::Value& attackers, const Json::Value& defenders) {
  const Json::Value design = call.content.Record("PvPBattle", "pvpbattle_arena");
  const auto own = static_cast<double>(std::max(StrengthOf(call.content, attackers), int64_t{1}));
  const double share = static_cast<double>(StrengthOf(call.content, defenders)) / own;
  return static_cast<int32_t>(
      std::clamp(design["PvPPoints"].AsFloat() * share, double{leastPoints}, double{mostPoints}));
}

// --- the log

void WriteIntoLog(const Call& call, const std::string& event, std::string_view defender,
                  const Json::Value& attacker, bool lost, int64_t points, int64_t time) {
  const Json::Value revenge = Arena::BattleAgainst(call.content, event, attacker);
  const ArenaBoard::Place place = ArenaBoard(call, event).PlaceOf(attacker["userID"].View());
  const Json::Value entry =
      Json::Value::Object({{"Time", time},
                           {"Rewards", Json::Value::Array({RewardIn(trophies, points)})},
                           {"RevengeWon", false},
                           {"RevengeAttempted", false},
                           {"Defeated", lost},
                           {"RevengeBattleInstance", revenge},
                           {"OpponentName", attacker["userName"]},
                           {"OpponentLevel", attacker["Level"]},
                           {"OpponentTrophies", place.score},
                           {"Rank", place.rank}});
  call.database.Run("INSERT INTO arena_attacks VALUES (?, ?, ?, ?, ?)",
                    {revenge["ID"].View(), event, defender, time, WriteJson(entry)});
  call.database.Run(R"(DELETE FROM arena_attacks WHERE event = ?1 AND defender = ?2 AND battle NOT IN (
      SELECT battle FROM arena_attacks WHERE event = ?1 AND defender = ?2 ORDER BY time DESC LIMIT ?3))",
                    {event, defender, int64_t{mostAttacks}});
}

// A few hours lie between two of them, and after a long absence only the last count.
void LetRivalsAttack(const Call& call, const std::string& event) {
  constexpr int64_t pause = 5 * 3600, most = 3;
  const Json::Value state = Arena::StateOf(call, event);
  const int64_t from = std::max(state["AttackedUntil"].AsLong(), call.now - most * pause);
  state.SetItem("AttackedUntil", from + (call.now - from) / pause * pause);
  const ArenaBoard board(call, event);
  const Json::Value own = board.CardOf(call.player.Id())["Characters"];
  if (own.IsEmpty()) return;

  const int64_t strength = StrengthOf(call.content, own);
  for (int64_t time = from + pause; time <= call.now; time += pause) {
    if (Player::Roll(2) == 0) continue;
    const int32_t rival =
        Rivals::OfStrength(call.content, strength) + static_cast<int32_t>(Player::Roll(9)) - 4;
    const Json::Value attacker = Rivals::Card(call.content, std::clamp(rival, 0, Rivals::count - 1));
    const int64_t theirs = StrengthOf(call.content, attacker["Characters"]);
    const bool lost = Player::Roll(strength + theirs) < theirs;
    const int64_t points = lost ? -std::min(board.ScoreOf(call.player.Id()), int64_t{pointsForDefense})
                                : int64_t{pointsForDefense};
    board.Add(call.player.Id(), points);
    WriteIntoLog(call, event, call.player.Id(), attacker, lost, points, time);
  }
}

// --- the end of a cycle

// Who was among the first hundred has something more to collect.
void OfferPrize(const Call& call, const std::string& event, const ArenaBoard& board, int32_t rank) {
  constexpr int32_t winners = 100;
  if (rank > winners) return;
  const Json::Value maps = call.content.Record(
      "Campaign", call.content.Record("PvPEventData", event)["campaignId"].View())["Maps"];
  call.player.User()["Leaderboards"]["expired"].Append(
      Json::Value::Object({{"id", event + "-" + std::to_string(board.Cycle())},
                           {"name", maps.IsEmpty() ? "" : maps[0]["Name"].Text()},
                           {"userRank", rank},
                           {"count", board.Size()},
                           {"eligible", true},
                           {"rewards", PromiseOf(call.content, "loot_arena_hundred")}}));
}

// The reward of the league waits in the inbox.
void CloseCycle(const Call& call, const std::string& event, const Json::Value& state) {
  const ArenaBoard board(call, event, state["Cycle"].AsLong());
  const ArenaBoard::Place place = board.PlaceOf(call.player.Id());
  const Json::Value ladder = board.Ladder();
  if (place.league >= ladder.Size()) return;
  OfferPrize(call, event, board, place.rank);
  const Json::Value league = ladder[place.league];
  const Json::Value message = Json::Value::Object(
      {{"type", "PvPLeagueClaim"},
       {"priority", 3},
       {"from", "inbox_from_arena"},
       {"subject", "arena_letter_subject"},
       {"header", "arena_letter_subject"},
       {"body", "arena_letter_body"},
       {"buttonLabel", "letter_take"},
       {"unlocalizedTokens", Json::Value::Object({{"rank", place.rank}, {"trophies", place.score}})},
       {"localizedTokens", Json::Value::Object({{"league", league["LocTitle"]}})},
       {"rewards", PromiseOf(call.content, league["LootTableRank"].View())}});
  Inbox::Send(call.player, event + "-" + std::to_string(board.Cycle()), message, 0);
}

void CatchUp(Call& call) {
  const Json::Value events = call.player.Hidden("Arena");
  const int64_t cycle = ArenaBoard::CycleAt(call.content, call.now);
  for (const std::string& event : events.MemberNames()) {
    if (events[event]["Cycle"].AsLong() == cycle) continue;
    CloseCycle(call, event, events[event]);
    events.Remove(event);
  }
  const std::string last = call.player.Hidden("ArenaVisit")["Event"].Text();
  if (last.empty()) return;
  ShowTrophies(call.player, events.Has(last) ? ArenaBoard(call, last).ScoreOf(call.player.Id()) : 0);
}

Json::Value NoStandings(const Player&) {
  const Json::Value none =
      Json::Value::Object({{"current", Json::Value::Array()}, {"expired", Json::Value::Array()}});
  return Json::Value::Object({{"Leaderboards", none}});
}

const Feature feature({.name = "Arena",
                       .tables = {"CREATE TABLE IF NOT EXISTS arena_attacks (battle TEXT PRIMARY KEY, event "
                                  "TEXT, defender TEXT, time INTEGER, entry TEXT NOT NULL)",
                                  "CREATE INDEX IF NOT EXISTS arena_logs ON arena_attacks (event, defender, "
                                  "time)"},
                       .initial = NoStandings,
                       .catchUp = CatchUp});

// --- what a battle changes

void CloseMatch(const Call& call, const std::string& event, const Json::Value& battle, bool won) {
  const Json::Value state = Arena::StateOf(call, event);
  state.SetItem("Streak", won ? state["Streak"].AsInt() + 1 : 0);
  for (const Json::Value match : state["Matches"].Elements()) {
    if (match["battleInstance"]["ID"].View() != battle["ID"].View()) continue;
    match.SetItem("cleared", won);
    if (!won) match["battleInstance"].SetItem("ID", RandomText());  // another try is another battle
  }
  if (const Json::Value attack = Arena::Attack(call, battle["ID"].Text()); !attack.IsNull()) {
    attack.SetItem("RevengeAttempted", true);
    attack.SetItem("RevengeWon", won);
    call.database.Run("UPDATE arena_attacks SET entry = ? WHERE battle = ?",
                      {WriteJson(attack), battle["ID"].View()});
  }
}

}  // namespace

Json::Value PromiseOf(const Content& content, std::string_view table) {
  const Json::Value loot = content.Record("LootTable", table), rewards = Json::Value::Array();
  for (const Json::Value entry : loot["itemsAndWeights"].Elements()) {
    if (const Json::Value reward = RewardOf(content, entry); !reward.IsNull()) rewards.Append(reward);
  }
  for (const Json::Value more : loot["AdditionalRolls"].Elements()) {
    for (const Json::Value reward : PromiseOf(content, more.View()).Elements()) rewards.Append(reward);
  }
  return rewards;
}

std::string Arena::EventOf(Call& call) {
  const std::string event = call.body["eventId"].Text();
  const Json::Value design = call.content.Record("PvPEventData", event);
  if (design.IsNull()) throw Refusal("There is no such tournament");
  if (!LiveEvents::IsOn(call.player, design["campaignId"].View())) throw Refusal("This tournament is over");
  const ArenaBoard board(call, event);
  board.Join(call.player.Id());
  call.player.Hidden("ArenaVisit").SetItem("Event", event);
  LetRivalsAttack(call, event);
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

Json::Value Arena::RewardsFor(const Call& call, const Json::Value& battle) {
  const Json::Value own = ArenaBoard(call, battle["PvPEvent"].Text()).CardOf(call.player.Id())["Characters"];
  const Json::Value record = BattleRecord(call.content, battle["ScriptedBattle"].Text());
  const Json::Value rewards = PromiseOf(call.content, record["FirstRewardTable"].View());
  rewards.Append(RewardIn(trophies, PointsFor(call, own, battle["DefenderCharacterData"])));
  return rewards;
}

Json::Value Arena::Start(Call& call, const Json::Value& offered) {
  const Json::Value battle = Json::Factory::Clone(offered);
  const Player::Team team = call.player.TeamAt(call.body["superteamIndex"].Number(0, 1000));
  RequireConditions(call.player, battle["PvPEvent"].View(), team.heroes);
  const Json::Value record = BattleRecord(call.content, battle["ScriptedBattle"].Text());
  const Json::Value price = call.player.PriceOf(record["Cost"].View());
  // What is still held was paid for a start that never led into the battle.
  if (call.player.Hidden("Escrow").Has(battle["ID"].View())) Escrow::Refund(call.player, battle["ID"].Text());
  call.Pay(price);
  battle.SetItem("AttackerCharacters", Json::Factory::Clone(team.heroes));
  battle.SetItem("AttackerSuperteam", Json::Value::Object({{"Heroes", Json::Factory::Clone(team.places)}}));
  call.player.BeginBattle(battle["ID"].Text(), battle);
  Escrow::Hold(call.player, battle["ID"].Text(), price, call.now);
  return Json::Value::Object({{"battleInstance", battle}});
}

Json::Value VerdictOn(const Json::Value& battle, bool won, const Json::Value& rewards) {
  return Json::Value::Object({{"Rewards", rewards},
                              {"Conquered", won},
                              {"ScriptedBattleID", battle["ScriptedBattle"]},
                              {"IsPVP", true},
                              {"IsSurvivalMode", false},
                              {"MatchmakingBand", battle["MatchmakingBand"]},
                              {"CampaignId", battle["CampaignId"]},
                              {"NodeId", battle["NodeId"]},
                              {"MapId", battle["MapId"]}});
}

Json::Value Arena::Finish(Call& call, const Json::Value& battle, bool won, int32_t stars) {
  if (battle["PvPEvent"].IsEmpty()) return Conquer(call, battle, won);
  const std::string event = battle["PvPEvent"].Text(), opponent = battle["DefenderUserID"].Text();
  const std::string& self = call.player.Id();
  const Json::Value attackers = battle["AttackerCharacters"];
  const Json::Value record = BattleRecord(call.content, battle["ScriptedBattle"].Text());
  const ArenaBoard board(call, event);
  StateOf(call, event);
  board.Join(self);

  // Each star adds a fifth, and each bonus hero a little.
  const int32_t points = PointsFor(call, attackers, battle["DefenderCharacterData"]), star = points / 5;
  const std::vector<std::string> favored =
      BonusHeroes(call.content, battle["CampaignId"].View(), call.now / secondsPerDay);
  int32_t bonus = 0;
  for (const Json::Value hero : attackers.Elements())
    bonus += std::ranges::count(favored, hero["ProtoID"].Text()) > 0 ? pointsOfABonusHero : 0;

  const ArenaBoard::Place before = board.PlaceOf(self);
  const int64_t theirsBefore = board.ScoreOf(opponent);
  const int64_t gain = won ? points + star * stars : -std::min(before.score, int64_t{pointsLost});
  const int64_t theirGain = won ? -std::min(theirsBefore, int64_t{points / 2}) : int64_t{pointsForDefense};
  board.Add(self, gain + (won ? bonus : 0));
  board.Add(opponent, theirGain);
  const ArenaBoard::Place after = board.PlaceOf(self);
  ShowTrophies(call.player, after.score);
  CloseMatch(call, event, battle, won);
  if (!Rivals::NumberOf(opponent)) {
    const Json::Value card = Json::Value::Object({{"userID", self},
                                                  {"userName", call.player.Data()["Name"]},
                                                  {"Level", call.player.Level()},
                                                  {"Characters", attackers}});
    WriteIntoLog(call, event, opponent, card, won, theirGain, call.now);
  }

  const Json::Value rewards =
      won ? call.player.GrantPrize(record["XP"].AsLong(), record["FirstRewardTable"].View())
          : Json::Value::Array();
  if (won) {
    const Json::Value details = Json::Value::Object({{"BattleID", battle["ScriptedBattle"]},
                                                     {"MapID", battle["MapId"]},
                                                     {"CampaignID", battle["CampaignId"]},
                                                     {"Heroes", attackers}});
    call.player.Did({"BattleWon", details});
  }
  const bool isPromoted = after.league > before.league;
  const Json::Value starPoints = won ? Json::Value::Array({star, star, star}) : Json::Value::Array();
  const Json::Value verdict = VerdictOn(battle, won, rewards);
  verdict.SetItem("AttackerVictoryPointCount", before.score + gain);
  verdict.SetItem("DefenderVictoryPointCount", theirsBefore + theirGain);
  verdict.SetItem("AttackerVictoryPointGain", gain);
  verdict.SetItem("DefenderVictoryPointGain", theirGain);
  verdict.SetItem("AttackerCharacterBonusPointGain", won ? bonus : 0);
  verdict.SetItem("AttackerVictoryPointBonusList", starPoints);
  if (isPromoted) verdict.SetItem("NewLeagueName", board.Ladder()[after.league]["LocTitle"]);
  return verdict;
}

Json::Value Arena::Log(Call& call, const std::string& event) {
  const Json::Value log = Json::Value::Array();
  for (const Database::Row& row :
       call.database.Run("SELECT entry FROM arena_attacks WHERE event = ? AND defender = ? ORDER BY time",
                         {event, call.player.Id()})) {
    log.Append(Json::Parser::Parse(row[0]));
  }
  return log;
}

Json::Value Arena::Attack(const Call& call, const std::string& battle) {
  const std::optional<std::string> entry = call.database.One(
      "SELECT entry FROM arena_attacks WHERE battle = ? AND defender = ?", {battle, call.player.Id()});
  return entry ? Json::Parser::Parse(*entry) : Json::Value();
}

std::vector<std::string> Arena::BonusHeroes(const Content& content, std::string_view campaign, int64_t day) {
  constexpr size_t heroesADay = 2;
  std::vector<std::string> heroes;
  for (const Json::Value hero : content.Table("CharacterIndex")["OwnableCharacters"].Elements())
    heroes.push_back(hero.Text());
  std::ranges::sort(
      heroes, {}, [&](const std::string& hero) { return Rivals::Chance(std::string(campaign) + hero, day); });
  heroes.resize(std::min(heroes.size(), heroesADay));
  return heroes;
}
