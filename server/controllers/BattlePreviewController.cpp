// The enemies and the possible rewards of a battle.
#include "server/Campaigns.h"
#include "server/Feature.h"

namespace {

// A reward that a loot table may give, and how much of it there is in that case.
struct Drop {
  Json::Value reward;
  int64_t least, most;
};
using Drops = std::vector<Drop>;

Drop* Find(Drops& drops, const Json::Value& reward) {
  const auto found =
      std::ranges::find_if(drops, [&](const Drop& drop) { return IsSameThing(drop.reward, reward); });
  return found == drops.end() ? nullptr : &*found;
}

void AddDrops(const Content& content, std::string_view table, Drops& drops) {
  const Json::Value loot = content.Record("LootTable", table), entries = loot["itemsAndWeights"];
  const int64_t rolls = loot["RollCount"].AsLong();
  Drops own;
  for (const Json::Value entry : entries.Elements()) {
    const Json::Value reward = RewardOf(content, entry);
    const int64_t amount = entry["amount"].AsLong();
    if (reward.IsNull() || rolls <= 0 || entry["weight"].AsLong() <= 0) continue;
    const Drop drop{reward, entries.Size() == 1 ? amount * rolls : amount, amount * rolls};
    Drop* known = Find(own, reward);
    if (!known) known = &own.emplace_back(drop);
    *known = {known->reward, std::min(known->least, drop.least), std::max(known->most, drop.most)};
  }
  for (const Drop& drop : own) {
    Drop* known = Find(drops, drop.reward);
    known ? void(known->most += drop.most) : drops.push_back(drop);
  }
  for (const Json::Value more : loot["AdditionalRolls"].Elements()) AddDrops(content, more.View(), drops);
}

// Leaves out what another table gives as well.
Drops DropsOf(const Content& content, const Json::Value& table, const Json::Value& without = {}) {
  Drops drops, common;
  AddDrops(content, table.View(), drops);
  AddDrops(content, without.View(), common);
  for (const Drop& other : common) {
    if (Drop* drop = Find(drops, other.reward)) drop->most -= other.most;
  }
  std::erase_if(drops, [](const Drop& drop) { return drop.most <= 0; });
  for (Drop& drop : drops) drop.least = std::min(drop.least, drop.most);
  return drops;
}

void Tell(const Json::Value& preview, const char* listMember, const char* rangesMember, const Drops& drops) {
  const Json::Value list = Json::Value::Array(), ranges = Json::Value::Object();
  for (const Drop& drop : drops) {
    list.Append(drop.reward);
    ranges.SetItem(drop.reward["ID"].View(), Json::Value::Object({{"min", drop.least}, {"max", drop.most}}));
  }
  preview.SetItem(listMember, list);
  preview.SetItem(rangesMember, ranges);
}

float Toughness(const Json::Value& enemy) {
  return enemy["Level"].AsFloat() * (enemy.Has("StaminaMod") ? enemy["StaminaMod"].AsFloat() : 1);
}

// The toughest enemy of each wave is shown as its boss.
void TellWaves(const Json::Value& preview, const Json::Value& record) {
  std::map<std::string, float> toughness;
  for (const Json::Value enemy : record["EncounterCharacters"].Elements())
    toughness[enemy["ID"].Text()] = Toughness(enemy);

  const Json::Value waves = Json::Value::Array(), bosses = Json::Value::Array();
  for (const Json::Value encounter : record["Encounters"].Elements()) {
    const Json::Value wave = Json::Value::Array();
    std::string boss;
    for (const Json::Value defender : encounter["Defenders"].Elements()) {
      const std::string id = defender["CharacterID"].Text();
      wave.Append(id);
      if (boss.empty() || toughness[id] > toughness[boss]) boss = id;
    }
    waves.Append(wave);
    bosses.Append(boss);
  }
  preview.SetItem("Enemies", record["EncounterCharacters"]);
  preview.SetItem("Encounters", waves);
  preview.SetItem("WaveBosses", bosses);
}

Json::Value PreviewPvEBattle(Call& call) {
  const std::string id = call.body["scriptedBattleID"].Text();
  const Json::Value record = BattleRecord(call.content, id);
  const bool isWon = call.player.Wins(id) > 0;
  const Json::Value preview =
      Json::Value::Object({{"BattleId", ""},
                           {"ScriptedBattle", id},
                           {"BattleState", isWon ? "Won" : "New"},
                           {"RecommendedPowerScore", record["RecommendedPowerScore"].AsInt()},
                           {"CaptureRewards", Json::Value::Array()}});
  TellWaves(preview, record);
  const Json::Value always = record["SubsequentRewardTable"];
  Tell(preview, "BattleRewards", "EveryTimePotentialRewards", DropsOf(call.content, always));
  Tell(preview, "FirstTimeRewards", "FirstTimePotentialRewards",
       isWon ? Drops() : DropsOf(call.content, record["FirstRewardTable"], always));
  return preview;
}

// The client caches the previews of won battles. It requests all others again.
void ListWonBattles(Call& call, const std::vector<Player::Deed>&) {
  const Json::Value states = Json::Value::Object();
  for (const auto& [battle, wins] : call.player.User()["MapStateData"]["MapState"].Members())
    states.SetItem(battle, "Won");
  call.player.User().SetItem("BattleStateData", states);
}

const Feature feature({.name = "BattlePreviews", .count = ListWonBattles});

const Controller controller("BattleController", {{"PreviewPvEBattle", PreviewPvEBattle, Reply::Plain}});

}  // namespace
