#include "tools/pack/Battles.h"

// A chapter is a list of battles. Each is fought twice, the second time in heroic mode, without the
// story. Beside the normal road there is a trial: one node, whose waves are fought at three levels.
//
//   {"chapter": 1, "arena": "terrace", "land": "land_terraces", "background": "...", "battles": [
//      {"at": [0, 0], "level": 1, "waves": [["skirl"], ["bramble"]], "shard": "ashka", "boss": "bramble"}],
//    "trial": {"at": [0, 13], "after": "node1", "levels": [4, 8, 14], "waves": [["skirl"]]}}
//
// A battle may have an "arena" of its own. "room" is the view behind the battle; without it, any is used.
// The texts are chapter1_name, chapter1_about, battle_1_1_name, trial_1_name and so on.

namespace {

Json::Value WithoutItsStory(const Json::Value& battle) {
  const Json::Value untold = Json::Factory::Clone(battle);
  for (const char* told : {"scroll", "opening", "ending", "homecoming"}) untold.Remove(told);
  return untold;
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
      const WrittenBattle battle{.id = "battle_" + _number + "_" + std::to_string(i + 1) + ending,
                                 .name = "battle_" + _number + "_" + std::to_string(i + 1) + "_name",
                                 .chapter = _file.root["chapter"].AsInt(),
                                 .written = ending.empty() ? battles[i] : WithoutItsStory(battles[i]),
                                 .rules = rules,
                                 .level = battles[i]["level"].AsInt() + rules["levels"].AsInt()};
      AddBattle(_tables, _file, _campaign["power"], battle);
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
      const WrittenBattle battle{.id = id + "_" + std::to_string(battles.Size() + 1),
                                 .name = id + "_name",
                                 .chapter = _file.root["chapter"].AsInt(),
                                 .written = trial,
                                 .rules = _campaign["trial"],
                                 .level = level.AsInt()};
      AddBattle(_tables, _file, _campaign["power"], battle);
      battles.Append(battle.id);
    }
    dependencies.SetItem("trial", Object({{"Dependencies", Json::Value::Array({trial["after"]})}}));
    return Object({{"Name", id + "_name"},
                   {"Description", id + "_text"},
                   {"Type", "PvE"},
                   {"Position", trial["at"]},
                   {"Battles", battles}});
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
