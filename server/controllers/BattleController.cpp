// A battle of the campaigns, from its start to what it earns. The fight itself is played by the client; that
// it may take place, what it costs and what comes of it is decided here.
#include "server/Arena.h"
#include "server/Attempts.h"
#include "server/BattleConditions.h"
#include "server/Controller.h"
#include "server/Escrow.h"
#include "server/LiveEvents.h"
#include "server/Survival.h"
#include "server/Text.h"

namespace {

constexpr int32_t mostSweeps = 10000;
constexpr size_t longestReplay = 20000;

BattlePlace OpenPlaceOf(const Call& call, const std::string& battle) {
  const std::optional<BattlePlace> place = FindBattle(call.content, battle);
  if (!place || !IsBattleOpen(call.player, *place)) throw Refusal("This battle is not open yet");
  return *place;
}

// --- the start

Json::Value WavesOf(const Json::Value& record) {
  const Json::Value waves = Json::Value::Array();
  for (const Json::Value encounter : record["Encounters"].Elements()) {
    const Json::Value effects = encounter["DefenderStatusEffects"];
    waves.Append(
        Json::Value::Object({{"DefenderStatusEffects", effects.IsArray() ? effects : Json::Value::Array()},
                             {"Defenders", encounter["Defenders"]}}));
  }
  return waves;
}

Json::Value StartPvEBattle(Call& call) {
  const std::string scripted = call.body["scriptedBattleID"].Text();
  const Json::Value record = BattleRecord(call.content, scripted);
  const BattlePlace place = OpenPlaceOf(call, scripted);
  Attempts::Require(call.player, place, 1);
  const Player::Team team = call.player.TeamAt(call.body["superteamIndex"].Number(0, 1000));
  RequireConditions(call.player, scripted, team.heroes);
  const Json::Value price = call.player.PriceOf(record["Cost"].View());
  call.Pay(price);

  const std::string id = RandomText();
  const Json::Value battle = Json::Value::Object(
      {{"ID", id},
       {"ScriptedBattle", scripted},
       {"CampaignId", place.campaign},
       {"MapId", place.map},
       {"NodeId", place.node},
       {"Room", record["Room"].Text()},
       {"AttackerCharacters", team.heroes},
       {"AttackerSuperteam", Json::Value::Object({{"Heroes", team.places}})},
       {"DefenderCharacterData", record["EncounterCharacters"]},
       {"DefenderSuperteam", Json::Value::Object({{"Heroes", record["DefendingSuperteam"]["Heroes"]}})},
       {"Encounters", WavesOf(record)},
       {"IsNPC", true},
       {"BattleReplayDataID", id}});
  call.player.BeginBattle(id, Json::Factory::Clone(battle));
  Escrow::Hold(call.player, id, price, call.now);
  return Json::Value::Object({{"battleID", id}});
}

// --- what comes of it

// Each thing stands in the list once.
void AddRewards(const Json::Value& list, const Json::Value& more) {
  for (const Json::Value reward : more.Elements()) {
    Json::Value known;
    for (const Json::Value listed : list.Elements()) {
      if (IsSameThing(listed, reward)) known = listed;
    }
    if (known.IsNull()) {
      list.Append(reward);
    } else {
      known.SetItem("Amount", known["Amount"].AsLong() + reward["Amount"].AsLong());
    }
  }
}

// Gives the rewards of so many victories.
Json::Value Win(const Call& call, const BattlePlace& place, int32_t stars, int32_t times) {
  const Json::Value record = BattleRecord(call.content, place.battle), rewards = Json::Value::Array();
  for (int32_t i = 0; i < times; ++i) {
    const char* table = call.player.Wins(place.battle) == 0 ? "FirstRewardTable" : "SubsequentRewardTable";
    AddRewards(rewards, call.player.GrantPrize(record["XP"].AsLong(), record[table].View()));
    MarkAsWon(call.player, place.battle, stars);
  }
  LiveEvents::SetExpiry(call.player, place);
  return rewards;
}

// Missions count all victories alike, wherever they were won.
void Count(const Call& call, const Json::Value& verdict, int32_t stars, int32_t times,
           const Json::Value& heroes = {}) {
  const Json::Value battle = verdict["ScriptedBattleID"], campaign = verdict["CampaignId"];
  const std::optional<BattlePlace> place = FindBattle(call.content, battle.View());
  const Json::Value type = call.content.Record("Campaign", campaign.View())["Type"];
  const Json::Value details = Json::Value::Object(
      {{"BattleID", battle},
       {"MapID", verdict["MapId"]},
       {"CampaignID", campaign},
       {"CampaignType", verdict["IsSurvivalMode"].AsBoolean() ? Json::Value("SurvivalMode") : type},
       {"Mode", place && place->heroic ? "Heroic" : "Normal"},
       {"Stars", std::to_string(stars)},
       {"Heroes", heroes}});
  call.player.Did({"BattleWon", details, times});
}

Json::Value Verdict(const BattlePlace& place, bool won, const Json::Value& rewards) {
  return Json::Value::Object({{"Rewards", rewards},
                              {"Conquered", won},
                              {"ScriptedBattleID", place.battle},
                              {"IsPVP", false},
                              {"IsSurvivalMode", false},
                              {"MatchmakingBand", ""},
                              {"CampaignId", place.campaign},
                              {"NodeId", place.node},
                              {"MapId", place.map}});
}

Json::Value FinishOnMap(Call& call, const Json::Value& battle, bool won, int32_t stars) {
  const std::optional<BattlePlace> place = FindBattle(call.content, battle["ScriptedBattle"].View());
  if (!place) throw Refusal("This battle is not being fought");
  Attempts::Use(call.player, *place, 1);
  return Verdict(*place, won, won ? Win(call, *place, stars, 1) : Json::Value::Array());
}

// Who hands in the last result again, not knowing whether it has arrived, hears the same and gets nothing
// more.
Json::Value FinishBattle(Call& call) {
  const std::string id = call.body["battleInstanceID"].Text();
  const Json::Value last = call.player.Hidden("LastBattle");
  if (!id.empty() && last["Verdict"]["battleID"].View() == id) return last["Verdict"];
  const Json::Value battle = call.player.EndBattle(id);
  if (battle.IsNull()) throw Refusal("This battle is not being fought");
  Escrow::Consume(call.player, id);

  const Input results = call.body["battleResults"];
  const bool won = results["conquered"].Flag();
  const int32_t stars = std::max(mostStars - results["deathNumber"].Or(0).Int(), 1);
  const Json::Value verdict = battle["IsPVP"].AsBoolean() ? Arena::Finish(call, battle, won, stars)
                              : battle["IsSurvivalMode"].AsBoolean()
                                  ? Survival::Finish(call, battle, won, results)
                                  : FinishOnMap(call, battle, won, stars);
  if (won) Count(call, verdict, stars, 1, battle["AttackerCharacters"]);
  verdict.SetItem("battleID", id);
  for (const char* power : {"AttackerPowerScore", "DefenderPowerScore"})
    verdict.SetItem(power, results[power].Or(0).Int());
  last.SetItem("Verdict", verdict);
  last.SetItem("Replay", results["battleReplayData"].Or("").Text(longestReplay));
  return verdict;
}

// Only the last one is kept.
Json::Value LoadBattleReplay(Call& call) {
  const Json::Value last = call.player.Hidden("LastBattle");
  if (last.IsEmpty() || last["Verdict"]["battleID"].View() != call.body["battleReplayId"].Text())
    throw Refusal("There is no such replay");
  return Json::Value::Object({{"Replay", last["Replay"]}});
}

// --- sweeps: what was won without a loss can be won again without a fight

// The prices that the player was shown are those of one.
Json::Value Sweep(Call& call, int32_t times) {
  const std::string scripted = call.body["battleInstanceID"].Text();
  const Json::Value record = BattleRecord(call.content, scripted);
  const BattlePlace place = OpenPlaceOf(call, scripted);
  if (record["AutoResolveCost"].IsEmpty()) throw Refusal("This battle cannot be swept");
  if (call.player.User()["MapStateData"]["BattleRating"][scripted].AsInt() < mostStars)
    throw Refusal("This battle has not been won with all its stars");
  Attempts::Require(call.player, place, times);
  for (const char* kind : {"Cost", "AutoResolveCost"}) {
    const Json::Value price = call.player.PriceOf(record[kind].View());
    for (int32_t i = 0; i < times; ++i) call.Pay(price, kind);
  }
  Attempts::Use(call.player, place, times);
  const Json::Value verdict = Verdict(place, true, Win(call, place, mostStars, times));
  Count(call, verdict, mostStars, times);
  verdict.SetItem("BattleID", RandomText());
  return verdict;
}

Json::Value AutoResolveBattle(Call& call) {
  return Sweep(call, 1);
}

Json::Value MultiAutoResolveBattle(Call& call) {
  return Sweep(call, call.body["AutoResolveCount"].Int(1, mostSweeps));
}

// --- nodes: one whose battles have all been won yields a reward of its own, once

struct Node {
  Json::Value design;
  std::string lastBattle;
  bool isWon = true;
  bool isHarvested = false;
};

Node NodeNamed(const Call& call) {
  Node node;
  node.design = call.content.Record("Map", call.body["mapId"].Text())["Nodes"][call.body["nodeId"].Text()];
  if (IndexOf(node.design["Battles"], call.body["battleId"].Text()) < 0)
    throw Refusal("There is no such node");
  for (const Json::Value battle : node.design["Battles"].Elements()) {
    node.lastBattle = battle.Text();
    node.isWon &= call.player.Wins(node.lastBattle) > 0;
  }
  node.isHarvested = IndexOf(call.player.User()["PveNodeStateData"], node.lastBattle) >= 0;
  return node;
}

Json::Value GetPveNodeState(Call& call) {
  const Node node = NodeNamed(call);
  return Json::Value::Object({{"Conquered", node.isWon}, {"Harvested", node.isHarvested}});
}

Json::Value HarvestPveRewards(Call& call) {
  const Node node = NodeNamed(call);
  if (!node.isWon) throw Refusal("This node has not been won");
  if (node.isHarvested) throw Refusal("This node has been harvested");
  call.player.User()["PveNodeStateData"].Append(node.lastBattle);
  return Json::Value::Object({{"Rewards", call.player.GrantPrize(node.design["XP"].AsLong(),
                                                                 node.design["CaptureLootTable"].View())}});
}

const Controller controller("BattleController", {{"StartPvEBattle", StartPvEBattle},
                                                 {"FinishBattle", FinishBattle},
                                                 {"LoadBattleReplay", LoadBattleReplay, Reply::Plain},
                                                 {"AutoResolveBattle", AutoResolveBattle},
                                                 {"MultiAutoResolveBattle", MultiAutoResolveBattle},
                                                 {"GetPveNodeState", GetPveNodeState, Reply::Plain},
                                                 {"HarvestPveRewards", HarvestPveRewards}});

}  // namespace
