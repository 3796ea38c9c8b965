#include "server/Campaigns.h"
#include "server/Controller.h"
#include "server/Escrow.h"
#include "server/Text.h"

namespace {

constexpr int32_t mostStars = 3;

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

Json::Value FoughtToday(const Call& call, std::string_view what) {
  const Json::Value counts = call.player.Hidden("Fought");
  const int64_t today = call.now / 86400;
  if (counts[what]["Day"].AsLong() != today)
    counts.SetItem(what, Json::Value::Object({{"Day", today}, {"Count", 0}}));
  return counts[what];
}

void CountFight(const Call& call, std::string_view what) {
  const Json::Value fought = FoughtToday(call, what);
  fought.SetItem("Count", fought["Count"].AsInt() + 1);
}

Json::Value Cooldown(const Call& call, const std::string& battle) {
  return Json::Value::Object({{"RefreshCount", 0},
                              {"BattleFought", FoughtToday(call, battle)["Count"]},
                              {"BattleInstanceID", battle}});
}

Json::Value MapCooldown(const Call& call, const std::string& mapSet) {
  return Json::Value::Object({{"MapSetId", mapSet},
                              {"DailyBattlesFought", FoughtToday(call, mapSet)["Count"]},
                              {"CooldownEndTime", 0},
                              {"ResetCount", 0}});
}

Json::Value GetCooldownData(Call& call) {
  return Cooldown(call, call.Text("battleInstanceID"));
}

Json::Value GetMapCooldownData(Call& call) {
  return MapCooldown(call, call.Text("mapSetId"));
}

template <Json::Value (*One)(const Call&, const std::string&)>
Json::Value ForEach(const Call& call, const char* member) {
  if (call.body[member].Size() > 1000) throw Refusal("These are too many at once");
  const Json::Value all = Json::Value::Array();
  for (const Json::Value id : call.body[member].Elements()) all.Append(One(call, id.Text()));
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
  const std::string id = call.Text("scriptedBattleID");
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
  const std::string id = call.Text("scriptedBattleID");
  const Json::Value record = BattleRecord(call, id);
  const std::optional<BattlePlace> place = FindBattle(call.content, id);
  if (!place || !IsBattleOpen(call.content, call.player, *place))
    throw Refusal("This battle is not open yet");
  const int32_t most = record["DailyMaximum"].AsInt();
  if (most > 0 && FoughtToday(call, id)["Count"].AsInt() >= most)
    throw Refusal("This battle has been fought often enough today");

  const Json::Value team = TeamAt(call, call.Number("superteamIndex", 0, 1000));
  const Json::Value attackers = Json::Value::Array();
  for (const Json::Value hero : team["Heroes"].Elements()) {
    if (const Json::Value owned = call.player.Hero(hero.View()); !owned.IsNull()) attackers.Append(owned);
  }
  if (attackers.IsEmpty()) throw Refusal("This team has no heroes");

  const Json::Value price = call.PriceNamed(record["Cost"].View());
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

void MarkAsWon(const Call& call, const std::string& battle, int32_t deaths) {
  const Json::Value map = call.player.User()["MapStateData"];
  const int32_t stars = std::max(mostStars - deaths, 1);
  map["MapState"].SetItem(battle, map["MapState"][battle].AsInt() + 1);
  map["BattleRating"].SetItem(battle, std::max(map["BattleRating"][battle].AsInt(), stars));
}

// The fight itself is played by the client; that it took place, and what it earns, is decided here.
Json::Value FinishBattle(Call& call) {
  const std::string id = call.Text("battleInstanceID");
  const Json::Value battle = call.player.EndBattle(id);
  if (battle.IsNull()) throw Refusal("This battle is not being fought");
  Escrow::Consume(call.player, id);

  const Json::Value results = call.body["battleResults"];
  const bool won = results["conquered"].AsBoolean();
  const std::string scripted = battle["ScriptedBattle"].Text();
  const Json::Value rewards = Json::Value::Array();
  if (won) {
    const Json::Value record = BattleRecord(call, scripted);
    const bool first = call.player.User()["MapStateData"]["MapState"][scripted].AsInt() == 0;
    const Json::Value xp =
        Json::Value::Object({{"ID", ""}, {"Type", "XP"}, {"Amount", record["XP"].AsLong()}, {"Rank", 0}});
    if (xp["Amount"].AsLong() > 0) {
      call.player.Grant(xp);
      rewards.Append(xp);
    }
    const Json::Value table = record[first ? "FirstRewardTable" : "SubsequentRewardTable"];
    for (const Json::Value reward : call.player.GrantLoot(table.View()).Elements()) rewards.Append(reward);
    MarkAsWon(call, scripted, std::clamp(results["deathNumber"].AsInt(), 0, 100));
    CountFight(call, scripted);
    if (const std::optional<BattlePlace> place = FindBattle(call.content, scripted))
      CountFight(call, place->mapSet);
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
                              {"AttackerPowerScore", results["AttackerPowerScore"].AsInt()},
                              {"DefenderPowerScore", results["DefenderPowerScore"].AsInt()}});
}

const Controller controller(
    "BattleController",
    {{"GetCooldownData", GetCooldownData, Controller::Reply::Plain},
     {"GetCooldownDataForBattles", GetCooldownDataForBattles, Controller::Reply::Plain},
     {"GetMapCooldownData", GetMapCooldownData, Controller::Reply::Plain},
     {"GetMapCooldownDataForBattles", GetMapCooldownDataForBattles, Controller::Reply::Plain},
     {"PreviewPvEBattle", PreviewPvEBattle, Controller::Reply::Plain},
     {"StartPvEBattle", StartPvEBattle},
     {"FinishBattle", FinishBattle}});

}  // namespace
