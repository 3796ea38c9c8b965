#include "tools/pack/Battles.h"

// A live event has a map of its own, which opens and closes again and again on a schedule:
//
//   {"kind": "LegendaryEvent", "order": 30, "affinity": "Physical", "picture": "view_tournament",
//    "arena": "arena_tournament", "land": "land_...", "background": "Backdrop...",
//    "opens": "sequence_...", "from": 1767225600, "rules": "event",
//    "rewards": [["Shard", "shard_ysolde", 5]], "drops": [["material_rune", 1, 40, 2]],
//    "battles": [{"at": [0, 0], "level": 5, ...}]}
//
// The texts are NAME_name, NAME_text, NAME_conditions, battle_NAME_1_name and battle_NAME_1_text.
namespace {

class EventBuilder {
 public:
  EventBuilder(DataTables& tables, const DataTables::File& file, const std::string& name,
               const Json::Value& campaign)
      : _tables(tables), _file(file), _event(file.root), _name(name), _campaign(campaign) {}

  void Build() {
    _rules = Json::Factory::Clone(_campaign["event"]);
    for (const Json::Value drop : _event["drops"].Elements()) _rules["drops"].Append(drop);
    AddMap();
    AddRewards();
    Add("Campaign", "proto_campaign_",
        Object({{"Type", "LiveEvent"},
                {"SubType", _event["kind"]},
                {"Order", _event["order"]},
                {"Visible", true},
                {"AllMapsUnlocked", true},
                {"Icon", "event"},
                {"Maps", Json::Value::Array({Chapter()})}}));
    Add("EventSchedule", "schedule_",
        Object({{"Active", true},
                {"TimeWindowStart", _event["from"]},
                {"TimeWindowSize", 0},
                {"VisibleAt", 0},
                {"SequenceID", _event["opens"]},
                {"SequenceRepeat", -1},
                {"CampaignId", "proto_campaign_" + _name},
                {"MapId", "proto_map_" + _name},
                {"ProgressResetMechanism", "EndInterval"},
                {"ProgressResetInterval", 0}}));
  }

 private:
  void Add(const char* category, const std::string& kind, const Json::Value& record) {
    _tables.AddRecord(category, kind + _name, record, _file.name);
  }

  Json::Value Chapter() const {
    const Json::Value chapter = Json::Factory::Clone(_rules["map"]);
    const std::pair<const char*, Json::Value> own[] = {{"Name", _name + "_name"},
                                                       {"Description", _name + "_text"},
                                                       {"ConditionsDescription", _name + "_conditions"},
                                                       {"MapID", "proto_map_" + _name},
                                                       {"Type", "LiveEvent"},
                                                       {"Image", _event["picture"]},
                                                       {"Affinity", _event["affinity"]},
                                                       {"ScriptedBattleRewardsID", "rewards_" + _name}};
    for (const auto& [key, value] : own) chapter.SetItem(key, value);
    return chapter;
  }

  // The last battle becomes the boss's node.
  void AddMap() {
    const Json::Value nodes = Object(), dependencies = Object(), battles = _event["battles"];
    std::string before;
    for (int32_t i = 0; i < battles.Size(); ++i) {
      const std::string node = "node" + std::to_string(i + 1);
      const std::string id = "battle_" + _name + "_" + std::to_string(i + 1);
      AddBattle(_tables, _file, _campaign["power"],
                {.id = id,
                 .name = id + "_name",
                 .chapter = 1,
                 .written = battles[i],
                 .rules = _rules,
                 .level = battles[i]["level"].AsInt()});
      nodes.SetItem(node, Object({{"Name", id + "_name"},
                                  {"Description", id + "_text"},
                                  {"Type", "LiveEvent"},
                                  {"Position", battles[i]["at"]},
                                  {"Battles", Json::Value::Array({id})}}));
      const Json::Value needed = before.empty() ? Json::Value::Array() : Json::Value::Array({before});
      dependencies.SetItem(node, Object({{"Dependencies", needed}}));
      before = node;
    }
    Add("Map", "proto_map_",
        Object({{"Name", _name + "_name"},
                {"RootNode", "node1"},
                {"BossNode", before},
                {"Land", _event["land"]},
                {"BackgroundAsset", _event["background"]},
                {"Nodes", nodes},
                {"Dependencies", dependencies}}));
  }

  void AddRewards() {
    const Json::Value summary =
        Object({{"ScriptedBattleId", "battle_" + _name + "_" + std::to_string(_event["battles"].Size())}});
    int32_t place = 0;
    for (const Json::Value reward : _event["rewards"].Elements()) {
      const std::string number = std::to_string(++place);
      summary.SetItem("RewardType" + number, reward[0]);
      summary.SetItem("RewardId" + number, reward[1]);
      summary.SetItem("RewardAmount" + number, reward[2]);
    }
    Add("ScriptedBattleRewards", "rewards_", summary);
  }

  DataTables& _tables;
  const DataTables::File& _file;
  const Json::Value _event;
  const std::string _name;
  const Json::Value _campaign;
  Json::Value _rules;
};

}  // namespace

void AddEvent(DataTables& tables, const std::string& name, const DataTables::File& event,
              const Json::Value& campaign) {
  EventBuilder(tables, event, name, campaign).Build();
}
