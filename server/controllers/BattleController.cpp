#include "server/Campaigns.h"
#include "server/Controller.h"
#include "server/Escrow.h"
#include "server/LiveEvents.h"
#include "server/Text.h"

namespace {

Json::Value BattleRecord(const Call& call, const std::string& id) {
  const Json::Value record = call.content.Record("ScriptedBattle", id);
  if (record.IsNull()) throw Refusal("There is no battle " + id);
  return record;
}

Json::Value Defenders(const Json::Value& record) {
  const Json::Value heroes = Json::Value::Array();
  for (const Json::Value hero : record["EncounterCharacters"].Elements()) heroes.Append(hero);
  return heroes;
}

// --- fights of the day

// Of a battle, or of a map set.
int32_t FoughtToday(const Call& call, std::string_view what) {
  const Json::Value fought = call.player.Hidden("Fought")[what];
  return fought["Day"].AsLong() == call.now / secondsPerDay ? fought["Count"].AsInt() : 0;
}

void CountFight(const Call& call, std::string_view what) {
  const Json::Value fought =
      Json::Value::Object({{"Day", call.now / secondsPerDay}, {"Count", FoughtToday(call, what) + 1}});
  call.player.Hidden("Fought").SetItem(what, fought);
}

bool IsUsedUp(const Call& call, std::string_view what, const Json::Value& design) {
  const int32_t most = design["DailyMaximum"].AsInt();
  return most > 0 && FoughtToday(call, what) >= most;
}

Json::Value Cooldown(const Call& call, const std::string& battle) {
  BattleRecord(call, battle);
  return Json::Value::Object(
      {{"RefreshCount", 0}, {"BattleFought", FoughtToday(call, battle)}, {"BattleInstanceID", battle}});
}

// A chapter names a map set, or a map directly.
Json::Value MapCooldown(const Call& call, const std::string& mapSet) {
  if (call.content.Record("Mapset", mapSet).IsNull() && call.content.Record("Map", mapSet).IsNull())
    throw Refusal("There is no map set " + mapSet);
  return Json::Value::Object({{"MapSetId", mapSet},
                              {"DailyBattlesFought", FoughtToday(call, mapSet)},
                              {"CooldownEndTime", 0},
                              {"ResetCount", 0}});
}

Json::Value GetCooldownData(Call& call) {
  return Cooldown(call, call.body["battleInstanceID"].Text());
}

Json::Value GetMapCooldownData(Call& call) {
  return MapCooldown(call, call.body["mapSetId"].Text());
}

template <Json::Value (*One)(const Call&, const std::string&)>
Json::Value ForEach(const Call& call, const char* member) {
  const Json::Value all = Json::Value::Array();
  for (const Input& id : call.body[member].List(1000)) {
    if (id.IsGiven()) all.Append(One(call, id.Text()));
  }
  return all;
}

Json::Value GetCooldownDataForBattles(Call& call) {
  return ForEach<Cooldown>(call, "battleInstanceIDs");
}

Json::Value GetMapCooldownDataForBattles(Call& call) {
  return ForEach<MapCooldown>(call, "mapSetIds");
}

// --- preview

// What a table may give: {id: {min, max}}.
Json::Value PotentialRewards(const Call& call, std::string_view table) {
  const Json::Value loot = call.content.Record("LootTable", table), rewards = Json::Value::Object();
  for (const Json::Value entry : loot["itemsAndWeights"].Elements()) {
    const Json::Value known = rewards[entry["item"].View()];
    const int64_t amount = entry["amount"].AsLong();
    rewards.SetItem(
        entry["item"].View(),
        Json::Value::Object({{"min", known.IsNull() ? amount : std::min(known["min"].AsLong(), amount)},
                             {"max", std::max(known["max"].AsLong(), amount)}}));
  }
  return rewards;
}

Json::Value PreviewPvEBattle(Call& call) {
  const std::string id = call.body["scriptedBattleID"].Text();
  const Json::Value record = BattleRecord(call, id);
  std::map<std::string, Json::Value> prototypes;
  for (const Json::Value hero : record["EncounterCharacters"].Elements())
    prototypes[hero["ID"].Text()] = hero["ProtoID"];

  const Json::Value waves = Json::Value::Array(), bosses = Json::Value::Array();
  for (const Json::Value encounter : record["Encounters"].Elements()) {
    const Json::Value wave = Json::Value::Array();
    for (const Json::Value defender : encounter["Defenders"].Elements())
      wave.Append(prototypes[defender["CharacterID"].Text()]);
    waves.Append(wave);
    bosses.Append(encounter["BossAnnouncement"].IsEmpty() || wave.IsEmpty() ? Json::Value("") : wave[0]);
  }
  return Json::Value::Object(
      {{"BattleId", ""},
       {"ScriptedBattle", id},
       {"BattleState", ""},
       {"RecommendedPowerScore", record["RecommendedPowerScore"].AsInt()},
       {"WaveBosses", bosses},
       {"Encounters", waves},
       {"Enemies", Defenders(record)},
       {"FirstTimePotentialRewards", PotentialRewards(call, record["FirstRewardTable"].View())},
       {"EveryTimePotentialRewards", PotentialRewards(call, record["SubsequentRewardTable"].View())},
       {"BattleRewards", Json::Value::Array()},
       {"CaptureRewards", Json::Value::Array()},
       {"FirstTimeRewards", Json::Value::Array()}});
}

// --- a battle, from its start to its result

Json::Value TeamAt(const Call& call, int64_t index) {
  for (const Json::Value team : call.player.User()["SuperteamData"]["Teams"].Elements()) {
    if (team["Index"].AsLong() == index) return team;
  }
  throw Refusal("There is no such team");
}

Json::Value StartPvEBattle(Call& call) {
  const std::string id = call.body["scriptedBattleID"].Text();
  const Json::Value record = BattleRecord(call, id);
  const std::optional<BattlePlace> place = FindBattle(call.content, id);
  if (!place || !IsBattleOpen(call.player, *place)) throw Refusal("This battle is not open yet");
  const Json::Value chapter = call.content.Record("Campaign", place->campaign)["Maps"][place->chapter];
  if (IsUsedUp(call, id, record) || IsUsedUp(call, place->mapSet, chapter))
    throw Refusal("This battle has been fought often enough today");

  const Json::Value team = TeamAt(call, call.body["superteamIndex"].Number(0, 1000));
  const Json::Value attackers = Json::Value::Array();
  for (const Json::Value hero : team["Heroes"].Elements()) {
    if (const Json::Value owned = call.player.Hero(hero.View()); !owned.IsNull()) attackers.Append(owned);
  }
  if (attackers.IsEmpty()) throw Refusal("This team has no heroes");

  const Json::Value price = call.player.PriceOf(record["Cost"].View());
  call.Pay(price);

  const Json::Value encounters = Json::Value::Array();
  for (const Json::Value encounter : record["Encounters"].Elements()) {
    const Json::Value effects = encounter["DefenderStatusEffects"];
    encounters.Append(
        Json::Value::Object({{"DefenderStatusEffects", effects.IsArray() ? effects : Json::Value::Array()},
                             {"Defenders", encounter["Defenders"]}}));
  }
  const std::string battle = RandomText();
  call.player.BeginBattle(
      battle,
      Json::Value::Object(
          {{"ID", battle},
           {"ScriptedBattle", id},
           {"CampaignId", place->campaign},
           {"MapId", place->map},
           {"NodeId", place->node},
           {"Room", record["Room"].Text()},
           {"AttackerCharacters", Json::Factory::Clone(attackers)},
           {"AttackerSuperteam", Json::Value::Object({{"Heroes", team["Heroes"]}})},
           {"AttackerCharacterStatus", Json::Value()},
           {"DefenderCharacterData", Defenders(record)},
           {"DefenderSuperteam", Json::Value::Object({{"Heroes", record["DefendingSuperteam"]["Heroes"]}})},
           {"DefenderCharacterStatus", Json::Value()},
           {"Encounters", encounters},
           {"IsNPC", true},
           {"IsPVP", false},
           {"IsSurvivalMode", false},
           {"DefenderUserID", ""},
           {"DefenderUserName", ""},
           {"DefenderLevel", 0},
           {"ModificationKey", ""},
           {"ConquestStateId", ""},
           {"MatchmakingBand", ""},
           {"BattleReplayDataID", ""}}));
  Escrow::Hold(call.player, battle, price, call.now);
  return Json::Value::Object({{"battleID", battle}});
}

void CountVictory(const Call& call, const std::string& battle, int32_t deaths) {
  MarkAsWon(call.player, battle, std::max(mostStars - deaths, 1));
  CountFight(call, battle);

  const std::optional<BattlePlace> place = FindBattle(call.content, battle);
  if (!place) return;
  CountFight(call, place->mapSet);
  LiveEvents::SetExpiry(call.player, *place);
  call.player.Did(
      {"BattleWon",
       Json::Value::Object({{"BattleID", battle}, {"MapID", place->map}, {"CampaignID", place->campaign}})});
}

// The fight itself is played by the client; that it took place, and what it earns, is decided here.
Json::Value FinishBattle(Call& call) {
  const std::string id = call.body["battleInstanceID"].Text();
  const Json::Value battle = call.player.EndBattle(id);
  if (battle.IsNull()) throw Refusal("This battle is not being fought");
  Escrow::Consume(call.player, id);

  const Input results = call.body["battleResults"];
  const bool won = results["conquered"].Flag();
  const std::string scripted = battle["ScriptedBattle"].Text();
  Json::Value rewards = Json::Value::Array();
  if (won) {
    const Json::Value record = BattleRecord(call, scripted);
    const Json::Value table =
        record[call.player.Wins(scripted) == 0 ? "FirstRewardTable" : "SubsequentRewardTable"];
    rewards = call.player.GrantPrize(record["XP"].AsLong(), table.View());
    CountVictory(call, scripted, results["deathNumber"].Or(0).Int());
  }
  return Json::Value::Object({{"Rewards", rewards},
                              {"Conquered", won},
                              {"ScriptedBattleID", scripted},
                              {"IsPVP", false},
                              {"IsSurvivalMode", false},
                              {"MatchmakingBand", ""},
                              {"CampaignId", battle["CampaignId"]},
                              {"NodeId", battle["NodeId"]},
                              {"MapId", battle["MapId"]},
                              {"battleID", id},
                              {"AttackerPowerScore", results["AttackerPowerScore"].Or(0).Int()},
                              {"DefenderPowerScore", results["DefenderPowerScore"].Or(0).Int()}});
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

const Controller controller(
    "BattleController",
    {{"GetCooldownData", GetCooldownData, Refuses::AsFailure, Reply::Plain},
     {"GetCooldownDataForBattles", GetCooldownDataForBattles, Refuses::AsFailure, Reply::Plain},
     {"GetMapCooldownData", GetMapCooldownData, Refuses::AsFailure, Reply::Plain},
     {"GetMapCooldownDataForBattles", GetMapCooldownDataForBattles, Refuses::AsFailure, Reply::Plain},
     {"PreviewPvEBattle", PreviewPvEBattle, Refuses::AsFailure, Reply::Plain},
     {"StartPvEBattle", StartPvEBattle, Refuses::InResult},
     {"FinishBattle", FinishBattle, Refuses::AsFailure},
     {"GetPveNodeState", GetPveNodeState, Refuses::AsFailure, Reply::Plain},
     {"HarvestPveRewards", HarvestPveRewards, Refuses::AsFailure}});

}  // namespace
