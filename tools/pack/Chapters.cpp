#include "tools/pack/Data.h"

// A chapter is written as its eight battles; each is fought twice, the second time in heroic. Beside the
// normal road lies a trial: one node, whose waves are fought at three levels.
//
//   {"chapter": 1, "arena": "terrace", "land": "land_terraces", "background": "...", "battles": [
//      {"at": [0, 0], "level": 1, "waves": [["skirl"], ["bramble"]], "shard": "ashka", "boss": "bramble"}],
//    "trial": {"at": [0, 13], "after": "node1", "levels": [4, 8, 14], "waves": [["skirl"]]}}
//
// A battle's "room" is the vista of the arena that it is fought before; without one, any.
// The texts are chapter1_name, chapter1_about, battle_1_1_name, trial_1_name and so on.

namespace {

Json::Value Object(std::initializer_list<Json::Member> members = {}) {
  return Json::Value::Object(members);
}

struct Battle {
  std::string id;
  std::string name;
  int32_t chapter;  // from 1
  Json::Value written;
  Json::Value rules;  // of the difficulty
  int32_t level;
};

// Who stands in the waves. A boss is told apart by its strength, not by its kind.
Json::Value CharactersOf(const Battle& battle, const Json::Value& waves) {
  const Json::Value characters = Json::Value::Array(), strength = battle.rules["strength"];
  const float harder = 1 + strength["perChapter"].AsFloat() * static_cast<float>(battle.chapter - 1);
  const float blow = harder * strength["blow"].AsFloat();
  for (const Json::Value wave : battle.written["waves"].Elements()) {
    const Json::Value defenders = Json::Value::Array();
    for (const Json::Value person : wave.Elements()) {
      const bool isBoss = person.View() == battle.written["boss"].View();
      const std::string id = "e" + std::to_string(characters.Size() + 1);
      const float body = harder * strength[isBoss ? "boss" : "body"].AsFloat();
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
  if (!battle.written["boss"].IsNull()) {
    waves[waves.Size() - 1].SetItem("BossAnnouncement", battle.written["boss"].Text() + "_name");
    waves[waves.Size() - 1].SetItem("IntroCameraPrefab", battle.written["boss"].Text() + "_entrance");
  }
  return characters;
}

// A drop is [item, amount, weight, rank].
Json::Value LootTable(const Json::Value& drops, int32_t rolls, const Json::Value& always) {
  const Json::Value items = Json::Value::Array();
  for (const Json::Value drop : drops.Elements()) {
    items.Append(Object({{"item", drop[0]},
                         {"amount", drop[1]},
                         {"weight", drop.Size() > 2 ? drop[2] : Json::Value(1)},
                         {"rank", drop.Size() > 3 ? drop[3] : Json::Value(0)}}));
  }
  return Object({{"RollCount", rolls}, {"itemsAndWeights", items}, {"AdditionalRolls", always}});
}

class ChapterBuilder {
 public:
  ChapterBuilder(DataTables& tables, const DataTables::File& file, const Json::Value& campaign)
      : _tables(tables), _file(file), _campaign(campaign), _number(file.root["chapter"].Text()) {}

  void Build() {
    const std::string map = "proto_map_campaign1_chapter" + _number;
    AddMap(map + "_normal", "", _campaign["normal"]);
    AddMap(map + "_heroic", "_heroic", _campaign["heroic"]);
    _tables.AddRecord("Mapset", "proto_mapset_campaign1_chapter" + _number,
                      Object({{"NormalMapId", map + "_normal"}, {"HardMapId", map + "_heroic"}}), _file.name);
  }

 private:
  void AddMap(const std::string& id, const std::string& ending, const Json::Value& rules) {
    const Json::Value nodes = Object(), dependencies = Object(), battles = _file.root["battles"];
    const bool hasTrial = ending.empty() && _file.root.Has("trial");
    const Json::Value trial = hasTrial ? AddTrial(_file.root["trial"], dependencies) : Json::Value();
    std::string before;
    for (int32_t i = 0; i < battles.Size(); ++i) {
      const std::string node = "node" + std::to_string(i + 1);
      const Battle battle{.id = "battle_" + _number + "_" + std::to_string(i + 1) + ending,
                          .name = "battle_" + _number + "_" + std::to_string(i + 1) + "_name",
                          .chapter = _file.root["chapter"].AsInt(),
                          .written = battles[i],
                          .rules = rules,
                          .level = battles[i]["level"].AsInt() + rules["levels"].AsInt()};
      AddBattle(battle);
      nodes.SetItem(node,
                    Object({{"Name", battle.name},
                            {"Description", "battle_" + _number + "_" + std::to_string(i + 1) + "_text"},
                            {"Type", "PvE"},
                            {"Position", battles[i]["at"]},
                            {"Battles", Json::Value::Array({battle.id})},
                            {"MiniBoss", !battles[i]["boss"].IsNull() && i + 1 < battles.Size()}}));
      const Json::Value needed = battles[i]["after"];
      dependencies.SetItem(node, Object({{"Dependencies", needed.IsArray() ? needed
                                                          : before.empty() ? Json::Value::Array()
                                                                           : Json::Value::Array({before})}}));
      before = node;
    }
    if (hasTrial) nodes.SetItem("trial", trial);
    const std::string land = _file.root["land"].Text();
    _tables.AddRecord(
        "Map", id,
        Object({{"Name", "chapter" + _number + "_name"},
                {"RootNode", "node1"},
                {"BossNode", before},
                {"Land", land.empty() ? land : land + ending},
                {"BackgroundAsset", (rules.Has("background") ? rules : _file.root)["background"].Text()},
                {"Nodes", nodes},
                {"Dependencies", dependencies}}),
        _file.name);
  }

  Json::Value AddTrial(const Json::Value& trial, const Json::Value& dependencies) {
    const std::string id = "trial_" + _number;
    const Json::Value battles = Json::Value::Array();
    for (const Json::Value level : trial["levels"].Elements()) {
      const Battle battle{.id = id + "_" + std::to_string(battles.Size() + 1),
                          .name = id + "_name",
                          .chapter = _file.root["chapter"].AsInt(),
                          .written = trial,
                          .rules = _campaign["trial"],
                          .level = level.AsInt()};
      AddBattle(battle);
      battles.Append(battle.id);
    }
    dependencies.SetItem("trial", Object({{"Dependencies", Json::Value::Array({trial["after"]})}}));
    return Object({{"Name", id + "_name"},
                   {"Description", id + "_text"},
                   {"Type", "PvE"},
                   {"Position", trial["at"]},
                   {"Battles", battles}});
  }

  // In skystones, for each further round of a day.
  void AddRefreshCosts(const Battle& battle) {
    const Json::Value costs = Json::Value::Array();
    for (const Json::Value price : battle.rules["refreshes"].Elements())
      costs.Append(Object({{"CurrencyId", "proto_currency_tempus"}, {"CurrencyValue", price}}));
    if (!costs.IsEmpty()) _tables.Add("BattleRefreshCosts", battle.id, costs, _file.name);
  }

  void AddBattle(const Battle& battle) {
    const Json::Value waves = Json::Value::Array(), characters = CharactersOf(battle, waves);
    const Json::Value first =
        battle.written["first"].IsNull() ? battle.rules["first"] : battle.written["first"];
    const Json::Value later = Json::Factory::Clone(battle.rules["drops"]);
    if (!battle.written["shard"].IsNull()) {
      const std::string shard = "shard_" + battle.written["shard"].Text();
      later.Append(Json::Value::Array({shard, 1, battle.rules["shardWeight"]}));
      _tables.Add("BattleShardData", battle.id, shard, _file.name);
    }

    // The first victory gives what every later one does, too.
    _tables.AddRecord("LootTable", battle.id + "_first",
                      LootTable(Json::Value::Array({first}), 1, Json::Value::Array({battle.id + "_loot"})),
                      _file.name);
    _tables.AddRecord("LootTable", battle.id + "_loot",
                      LootTable(later, battle.rules["rolls"].AsInt(), battle.rules["always"]), _file.name);
    AddRefreshCosts(battle);
    const Json::Value power = _campaign["power"];
    _tables.AddRecord(
        "ScriptedBattle", battle.id,
        Object({{"Name", battle.name},
                {"ReplacementBattleId", battle.id},  // what analytics calls it
                {"Arena", Own(battle, "arena")},
                {"Room", battle.written["room"].Text()},
                {"Cost", battle.rules["cost"]},
                {"AutoResolveCost", battle.rules["autoResolveCost"].Text()},
                {"XP", battle.rules["xp"].AsInt() + battle.level},
                {"RecommendedPowerScore", power["base"].AsInt() + battle.level * power["perLevel"].AsInt()},
                {"DailyMaximum", battle.rules["dailyMaximum"].AsInt()},
                {"RefreshMaximum", battle.rules["refreshes"].Size()},
                {"FirstRewardTable", battle.id + "_first"},
                {"SubsequentRewardTable", battle.id + "_loot"},
                {"EncounterCharacters", characters},
                {"Encounters", waves}}),
        _file.name);
  }

  Json::Value Own(const Battle& battle, const char* key) const {
    return battle.written[key].IsNull() ? _file.root[key] : battle.written[key];
  }

  DataTables& _tables;
  const DataTables::File& _file;
  const Json::Value _campaign;
  const std::string _number;
};

}  // namespace

void AddChapter(DataTables& tables, const DataTables::File& chapter, const Json::Value& campaign) {
  ChapterBuilder(tables, chapter, campaign).Build();
}
