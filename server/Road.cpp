#include "server/Road.h"

#include "server/Attempts.h"
#include "server/BattleConditions.h"
#include "server/LiveEvents.h"
#include "server/Text.h"

namespace {

BattlePlace OpenPlaceOf(const Call& call, const std::string& battle) {
  const std::optional<BattlePlace> place = FindBattle(call.content, battle);
  if (!place || !IsBattleOpen(call.player, *place)) throw Refusal("This battle is not open yet");
  return *place;
}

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

// Adds rewards to a list, so that each thing is in it only once.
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

// Gives the rewards for this many victories.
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

const Fights::Kind kind("Battle", &Road::Finish);

}  // namespace

Json::Value Road::Start(Call& call) {
  Fights::EndLast(call);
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
  Fights::Start(call, Json::Factory::Clone(battle), price, "Battle");
  return Json::Value::Object({{"battleID", id}});
}

void Road::UseAttempt(const Call& call, const Json::Value& battle) {
  const std::optional<BattlePlace> place = FindBattle(call.content, battle["ScriptedBattle"].View());
  if (place) Attempts::Use(call.player, *place, 1);
}

Json::Value Road::Finish(Call& call, const Json::Value& battle, const Fights::Outcome& outcome) {
  const std::string scripted = battle["ScriptedBattle"].Text();
  // In the meantime its map may have closed, or been removed.
  const BattlePlace place = FindBattle(call.content, scripted).value_or(BattlePlace{.battle = scripted});
  const Json::Value rewards = outcome.won ? Win(call, place, outcome.stars, 1) : Json::Value::Array();
  return Fights::VerdictOn(place, outcome.won, rewards);
}

// The player was shown the prices of a single victory.
Json::Value Road::Sweep(Call& call, int32_t times) {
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
  const Json::Value verdict = Fights::VerdictOn(place, true, Win(call, place, mostStars, times));
  Fights::CountVictory(call, verdict, mostStars, times);
  verdict.SetItem("BattleID", RandomText());
  return verdict;
}
