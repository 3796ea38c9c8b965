#include "tools/pack/Data.h"

// A chapter is written as its eight battles; each is fought twice, the second time in heroic.
//
//   {"chapter": 1, "arena": "terrace", "background": "...", "battles": [
//      {"at": [0, 0], "level": 1, "waves": [["skirl"], ["skirl", "burr"]], "shard": "ashka", "boss":
//      "bramble"}]}
//
// The texts are chapter1_name, chapter1_about and battle_1_1_name and so on.
namespace {

Json::Value Object(std::initializer_list<Json::Member> members = {}) {
  return Json::Value::Object(members);
}

struct Battle {
  std::string id;
  int32_t chapter, number;  // both from 1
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
    std::string before;
    for (int32_t i = 0; i < battles.Size(); ++i) {
      const std::string node = "node" + std::to_string(i + 1);
      const Battle battle{.id = "battle_" + _number + "_" + std::to_string(i + 1) + ending,
                          .chapter = _file.root["chapter"].AsInt(),
                          .number = i + 1,
                          .written = battles[i],
                          .rules = rules,
                          .level = battles[i]["level"].AsInt() + rules["levels"].AsInt()};
      AddBattle(battle);
      nodes.SetItem(node, Object({{"Name", NameOf(battle)},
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
    _tables.AddRecord("Map", id,
                      Object({{"Name", "chapter" + _number + "_name"},
                              {"RootNode", "node1"},
                              {"BossNode", before},
                              {"BackgroundAsset", _file.root["background"].Text()},
                              {"Nodes", nodes},
                              {"Dependencies", dependencies}}),
                      _file.name);
  }

  std::string NameOf(const Battle& battle) const {
    return "battle_" + _number + "_" + std::to_string(battle.number) + "_name";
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

    _tables.AddRecord("LootTable", battle.id + "_first",
                      LootTable(Json::Value::Array({first}), 1, battle.rules["always"]), _file.name);
    _tables.AddRecord("LootTable", battle.id + "_loot",
                      LootTable(later, battle.rules["rolls"].AsInt(), battle.rules["always"]), _file.name);
    const Json::Value power = _campaign["power"];
    _tables.AddRecord(
        "ScriptedBattle", battle.id,
        Object({{"Name", NameOf(battle)},
                {"ReplacementBattleId", battle.id},  // what analytics calls it
                {"Arena", Own(battle, "arena")},
                {"Cost", battle.rules["cost"]},
                {"AutoResolveCost", battle.rules["autoResolveCost"]},
                {"XP", battle.rules["xp"].AsInt() + battle.level},
                {"RecommendedPowerScore", power["base"].AsInt() + battle.level * power["perLevel"].AsInt()},
                {"DailyMaximum", battle.rules["dailyMaximum"].AsInt()},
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
