#include "tools/pack/Battles.h"

namespace {

// Numbers that grow during the campaign are written as a list, with an entry for each chapter.
Json::Value InChapter(const Json::Value& written, int32_t chapter) {
  return written.IsArray() ? written[std::min(chapter, written.Size()) - 1] : written;
}

// How much harder the enemies hit than usual in this chapter. Some battles teach a lesson this way.
float FiercenessOf(const WrittenBattle& battle) {
  const Json::Value fiercer = battle.rules["fiercer"][battle.id];
  return fiercer.IsNull() ? 1 : fiercer.AsFloat();
}

// The characters of all waves. A boss differs from others of its kind only in its strength.
Json::Value CharactersOf(const WrittenBattle& battle, const Json::Value& waves) {
  const Json::Value characters = Json::Value::Array();
  const auto strength = [&](const char* of) {
    return InChapter(battle.rules["strength"][of], battle.chapter).AsFloat();
  };
  const float blow = strength("blow") * FiercenessOf(battle);
  for (const Json::Value wave : battle.written["waves"].Elements()) {
    const Json::Value defenders = Json::Value::Array();
    for (const Json::Value person : wave.Elements()) {
      const bool isBoss = person.View() == battle.written["boss"].View();
      const std::string id = "e" + std::to_string(characters.Size() + 1);
      const float body = strength(isBoss ? "boss" : "body");
      characters.Append(Object({{"ID", id},
                                {"ProtoID", person},
                                {"Rank", std::clamp((battle.level + 9) / 10, 1, 5)},
                                {"Level", battle.level},
                                {"XP", 0},
                                {"StaminaMod", body},
                                {"StrengthMod", blow},
                                {"IntelligenceMod", blow}}));
      defenders.Append(Object({{"CharacterID", id}, {"SlotID", 4 + defenders.Size()}}));
    }
    const Json::Value encounter = Object({{"Defenders", defenders}, {"MaxEnemies", defenders.Size()}});
    waves.Append(encounter);
  }
  waves[0].SetItem("Cutscene", battle.written["opening"].Text());
  if (!battle.written["boss"].IsNull()) {
    waves[waves.Size() - 1].SetItem("BossAnnouncement", battle.written["boss"].Text() + "_name");
    waves[waves.Size() - 1].SetItem("IntroCameraPrefab", battle.written["boss"].Text() + "_entrance");
  }
  return characters;
}

// A drop is [item, amount, weight, rank].
Json::Value LootTable(const Json::Value& drops, int32_t chapter, int32_t rolls, const Json::Value& always) {
  const Json::Value items = Json::Value::Array();
  for (const Json::Value drop : drops.Elements()) {
    items.Append(Object({{"item", drop[0]},
                         {"amount", InChapter(drop[1], chapter)},
                         {"weight", drop.Size() > 2 ? drop[2] : Json::Value(1)},
                         {"rank", drop.Size() > 3 ? drop[3] : Json::Value(0)}}));
  }
  return Object({{"RollCount", rolls}, {"itemsAndWeights", items}, {"AdditionalRolls", always}});
}

// The prices in skystones for further attempts on the same day.
void AddRefreshCosts(DataTables& tables, const DataTables::File& file, const WrittenBattle& battle) {
  const Json::Value costs = Json::Value::Array();
  for (const Json::Value price : battle.rules["refreshes"].Elements())
    costs.Append(Object({{"CurrencyId", "proto_currency_tempus"}, {"CurrencyValue", price}}));
  if (!costs.IsEmpty()) tables.Add("BattleRefreshCosts", battle.id, costs, file.name);
}

Json::Value Own(const DataTables::File& file, const WrittenBattle& battle, const char* key) {
  return battle.written[key].IsNull() ? file.root[key] : battle.written[key];
}

}  // namespace

void AddBattle(DataTables& tables, const DataTables::File& file, const Json::Value& power,
               const WrittenBattle& battle) {
  const Json::Value waves = Json::Value::Array(), characters = CharactersOf(battle, waves);
  // If the enemies hit twice as hard, the team should be one level higher.
  const float teamLevel = static_cast<float>(battle.level) + FiercenessOf(battle) - 1;
  const Json::Value first =
      battle.written["first"].IsNull() ? battle.rules["first"] : battle.written["first"];
  const Json::Value later = Json::Factory::Clone(battle.rules["drops"]);
  if (!battle.written["shard"].IsNull()) {
    const std::string shard = "shard_" + battle.written["shard"].Text();
    later.Append(Json::Value::Array({shard, battle.rules["shards"], battle.rules["shardWeight"]}));
    tables.Add("BattleShardData", battle.id, shard, file.name);
  }

  // The first victory also gives everything that later ones give.
  const Json::Value firstToo = Json::Value::Array({battle.id + "_loot"});
  if (battle.rules.Has("firstToo")) firstToo.Append(battle.rules["firstToo"]);
  tables.AddRecord("LootTable", battle.id + "_first",
                   LootTable(Json::Value::Array({first}), battle.chapter, 1, firstToo), file.name);
  tables.AddRecord("LootTable", battle.id + "_loot",
                   LootTable(later, battle.chapter, battle.rules["rolls"].AsInt(),
                             Json::Value::Array({InChapter(battle.rules["always"], battle.chapter)})),
                   file.name);
  AddRefreshCosts(tables, file, battle);
  if (battle.written.Has("conditions"))
    tables.Add("BattleSpecialConditions", battle.id, battle.written["conditions"], file.name);
  tables.AddRecord(
      "ScriptedBattle", battle.id,
      Object({{"Name", battle.name},
              {"ReplacementBattleId", battle.id},  // what analytics calls it
              {"Arena", Own(file, battle, "arena")},
              {"Room", battle.written["room"].Text()},
              {"Cost", battle.rules["cost"]},
              {"AutoResolveCost", battle.rules["autoResolveCost"].Text()},
              {"XP", battle.rules["xp"].AsInt() + battle.level},
              {"RecommendedPowerScore",
               power["base"].AsInt() + static_cast<int32_t>(teamLevel * power["perLevel"].AsFloat())},
              {"DailyMaximum", battle.rules["dailyMaximum"].AsInt()},
              {"RefreshMaximum", battle.rules["refreshes"].Size()},
              {"FirstRewardTable", battle.id + "_first"},
              {"SubsequentRewardTable", battle.id + "_loot"},
              {"TextScroll", battle.written["scroll"].Text()},
              {"EndCutscene", battle.written["ending"].Text()},
              {"ReturnToMapCutscene", battle.written["homecoming"].Text()},
              {"EncounterCharacters", characters},
              {"Encounters", waves}}),
      file.name);
}
