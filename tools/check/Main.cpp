#include <iostream>
#include <set>

#include "engine/content/FileSet.h"
#include "game/combat/rules/MoveModel.h"
#include "game/data/records/PvPLadderPrototype.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "json/Parser.h"

// check CONTENT PACKAGE: reads the packed data with the eyes of the game. A record that does not read, an id
// that leads nowhere and a missing text are errors, each with its file and place.
namespace {

using Names = std::unordered_set<std::string>;

class ContentCheck final : public Json::Reading {
 public:
  ContentCheck(const std::string& content, const std::string& package)
      : _tables(package + "/Data/data"),
        _origins(Json::Parser::ParseFile(package + "/Data/origins.json")),
        _database(Table("ProtoDB")),
        _texts(Table("Text_English")),
        _costs(Table("Costs")) {
    for (const Json::Value move : Table("Moves").Elements()) _moves.insert(move["Id"].Text());
    for (const std::string& file : Folder(package + "/Resources").Names()) _assets.insert(NameOf(file));
    for (const std::string& file : Folder(content + "/sprites").Names()) _sprites.insert(NameOf(file));
    for (const auto [alias, sprite] :
         Json::Parser::ParseFile(content + "/sprites/Main/aliases.json").Members()) {
      _sprites.emplace(alias);
    }
  }

  bool Run() {
    for (const auto [category, records] : _database.Members()) CheckRecords(std::string(category), records);
    CheckTable<HeroLevelCostData>("HeroLevelCost");
    CheckTable<PrestigeConfigData>("PrestigeConfig");
    CheckTable<HeroStatsData>("HeroStats", "Character");
    CheckTable<GearLevelData>("GearLevel");
    CheckTable<CharacterGearData>("CharacterGear", "Character");
    CheckTable<CharacterViewData>("CharacterView", "Character");
    CheckTable<BattleShardData>("BattleShardData", "ScriptedBattle");
    CheckTable<BattleRefreshCostData>("BattleRefreshCosts", "ScriptedBattle");
    CheckTable<BattleSpecialConditionsData>("BattleSpecialConditions", "ScriptedBattle");
    CheckTable<ArenaLadderData>("ArenaLadder");
    CheckTable<RollingLeaderboardData>("RollingLeaderboard");
    CheckTable<UnlockableObjectsData>("UnlockableObjects");
    CheckTable<StatusEffectDetailsData>("StatusEffectDetails");
    CheckTable<BondData>("Bonds");
    CheckMoves();
    CheckBattles();
    CheckMaps();
    return _problems == 0;
  }

  void Problem(const std::string& text) override {
    std::string where, origin = "data/" + _table + ".json";
    for (const std::string& part : _place) {
      where += (where.empty() ? "" : "/") + part;
      const Json::Value file = _origins[_table + "/" + where];
      if (!file.IsNull()) origin = file.Text();
    }
    std::cerr << "content/" << origin << ": " << where << ": " << text << "\n";
    ++_problems;
  }
  void Enter(std::string_view part) override { _place.emplace_back(part); }
  void Leave() override { _place.pop_back(); }

  void Names(std::string_view what, const std::string& name) override {
    if (!IsThere(what, name)) Problem("there is no " + std::string(what) + " \"" + name + "\"");
  }

 private:
  static std::string NameOf(const std::string& file) {
    const std::string name = file.substr(file.rfind('/') + 1);
    return name.substr(0, name.find('.'));
  }

  Json::Value Table(const std::string& name) const {
    const std::optional<std::string> file = _tables.Read(name + ".json");
    return file ? Json::Parser::Parse(*file) : Json::Value();
  }

  bool IsThere(std::string_view what, const std::string& name) const {
    if (what == "text") return _texts.Has(name);
    if (what == "cost") return _costs.Has(name);
    if (what == "move") return _moves.contains(name);
    if (what == "sprite") return _sprites.contains(name) || _assets.contains(name);
    if (what == "asset") return _assets.contains(name);
    if (what == "item") {
      return std::ranges::any_of(
          std::array{"Currency", "Shard", "XPItem", "Material", "Character", "LootTable"},
          [&](const char* category) { return _database[category].Has(name); });
    }
    return _database[what].Has(name);
  }

  void CheckRecords(const std::string& category, const Json::Value& records) {
    _table = "ProtoDB";
    Enter(category);
    const Json::TypeInfo* type = Json::TypeInfo::Find(category + "Prototype");
    if (!type) Problem("there are no such records");
    for (const auto [id, record] : records.Members()) {
      Enter(id);
      if (LowerCase(std::string(id)) != id && category != "Synergy") Problem("ids have no capital letters");
      if (type) CheckRecord(*type, record);
      Leave();
    }
    Leave();
  }

  void CheckRecord(const Json::TypeInfo& type, const Json::Value& record) {
    if (&type == &Json::TypeInfo::Of<PvPLadderPrototype>()) {
      Read<ArenaLadderData::Shape>(record);
      return;
    }
    void* object = type.Create();
    const std::unique_ptr<Prototype> owner(
        static_cast<Prototype*>(type.Upcast(object, Json::TypeInfo::Of<Prototype>())));
    type.Read(object, record, *this);
  }

  template <class T>
  T Read(const Json::Value& value) {
    T data{};
    Json::FieldOf<T>::Read(data, value, *this);
    return data;
  }

  template <class T>
  void CheckTable(const char* name, const char* keys = nullptr) {
    _table = name;
    const Json::Value table = Table(name);
    Read<typename T::Shape>(table);
    for (const auto [key, value] : table.Members()) {
      Enter(key);
      if (keys) Names(keys, std::string(key));
      Leave();
    }
  }

  void CheckMoves() {
    _table = "Moves";
    int32_t place = 0;
    for (const Json::Value move : Table("Moves").Elements()) {
      Enter(std::to_string(place++));
      const MoveModel data = Read<MoveModel>(move);
      std::string mistakes = data.Validate(true);
      for (const auto& ability : data.Abilities) mistakes += ability->Validate(true, data.IsPreDeathMove);
      if (!mistakes.empty()) Problem(mistakes);
      for (const char* text : {"Name", "Description"}) Names("text", move[text].Text());
      Names("sprite", move["Icon"].Text());
      CheckAppliedMoves(move);
      Leave();
    }
  }

  void CheckAppliedMoves(const Json::Value& move) {
    for (const Json::Value ability : move["Abilities"].Elements()) {
      if (ability.Has("MoveId")) Names("move", ability["MoveId"].Text());
      CheckAppliedMoves(ability);
    }
  }

  // Whoever fights needs stats and a look, and whoever stands in a wave must have been described.
  void CheckBattles() {
    _table = "ProtoDB";
    const Json::Value stats = Table("HeroStats");
    Enter("ScriptedBattle");
    for (const auto [id, battle] : _database["ScriptedBattle"].Members()) {
      Enter(id);
      std::unordered_set<std::string> characters;
      for (const Json::Value character : battle["EncounterCharacters"].Elements()) {
        characters.insert(character["ID"].Text());
        Names("Character", character["ProtoID"].Text());
        if (character["Rank"].AsInt() >= stats[character["ProtoID"].View()].Size()) {
          Problem(character["ProtoID"].Text() + " has no stats for rank " + character["Rank"].Text());
        }
      }
      for (const Json::Value encounter : battle["Encounters"].Elements()) {
        for (const Json::Value defender : encounter["Defenders"].Elements()) {
          if (!characters.contains(defender["CharacterID"].Text())) {
            Problem("nobody is called \"" + defender["CharacterID"].Text() + "\"");
          }
        }
      }
      Leave();
    }
    Leave();
  }

  // A node that nothing opens can never be played.
  void CheckMaps() {
    for (const auto [id, map] : _database["Map"].Members()) {
      Enter("Map");
      Enter(id);
      const Json::Value nodes = map["Nodes"], dependencies = map["Dependencies"];
      for (const char* node : {"RootNode", "BossNode"}) {
        if (!nodes.Has(map[node].View())) Problem(std::string(node) + " is no node of the map");
      }
      for (const auto [node, record] : nodes.Members()) {
        if (!dependencies.Has(node))
          Problem(std::string(node) + " never opens: it is missing in Dependencies");
      }
      for (const auto [node, rule] : dependencies.Members()) {
        for (const Json::Value needed : rule["Dependencies"].Elements()) {
          if (!nodes.Has(needed.View())) Problem(std::string(node) + " waits for no node of the map");
        }
      }
      Leave();
      Leave();
    }
    for (const auto [id, campaign] : _database["Campaign"].Members()) {
      Enter("Campaign");
      Enter(id);
      for (const Json::Value chapter : campaign["Maps"].Elements()) {
        if (!IsThere("Mapset", chapter["MapID"].Text())) Names("Map", chapter["MapID"].Text());
      }
      Leave();
      Leave();
    }
  }

  const Folder _tables;
  const Json::Value _origins, _database, _texts, _costs;
  ::Names _moves, _assets, _sprites;

  std::string _table;
  std::vector<std::string> _place;
  int32_t _problems = 0;
};

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "check CONTENT PACKAGE\n";
    return 2;
  }
  try {
    return ContentCheck(arguments[1], arguments[2]).Run() ? 0 : 1;
  } catch (const std::exception& problem) {
    std::cerr << "check: " << problem.what() << "\n";
    return 1;
  }
}
