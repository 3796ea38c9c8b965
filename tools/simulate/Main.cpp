#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <iostream>
#include <thread>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/content/FileSet.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/combat/sim/HeadlessBattle.h"
#include "game/common/Files.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "json/Compiler.h"
#include "json/Parser.h"
#include "json/Writer.h"

// simulate --battle RECORD.json [--content DIR] [--seed N] [--times K] [--log]
//
// Fights the battle of a record, both sides under the AI, and prints how it ended. The content is a folder of
// data files, each a JSON text with the name by which the game asks for it; without one it is the game's own.
// A battle that is fought many times gets another seed each time, counted up from the first.
namespace {

constexpr int32_t maxTurns = 10000;

struct Options {
  std::string battle;
  std::string content;
  int32_t seed = 1;
  int32_t times = 1;
  bool log = false;
};

Options Parse(std::span<char*> arguments) {
  Options options;
  for (size_t i = 1; i < arguments.size(); ++i) {
    const std::string_view name = arguments[i];
    const auto value = [&] {
      if (++i == arguments.size()) throw std::invalid_argument(std::string(name) + " wants a value");
      return std::string(arguments[i]);
    };
    const auto number = [&] {
      const Json::Value read = Json::Parser::Parse(value());
      if (!read.IsInt() || read.AsInt() < 1)
        throw std::invalid_argument(std::string(name) + " wants a number from 1");
      return read.AsInt();
    };
    if (name == "--battle") {
      options.battle = value();
    } else if (name == "--content") {
      options.content = value();
    } else if (name == "--seed") {
      options.seed = number();
    } else if (name == "--times") {
      options.times = number();
    } else if (name == "--log") {
      options.log = true;
    } else {
      throw std::invalid_argument("There is no option " + std::string(name));
    }
  }
  if (options.battle.empty()) throw std::invalid_argument("--battle is missing");
  return options;
}

Json::Value Parse(const std::string& file, const std::string& text) {
  try {
    return Json::Parser::Parse(text);
  } catch (const Json::ParseException& exception) {
    throw std::runtime_error(file + ": " + exception.what());
  }
}

// The game's data, as far as battles need it.
class Content : public Tracked {
 public:
  explicit Content(const std::string& folder) {
    Log::SetPrinted(false);
    Log::Listen({this, &Content::Hear});
    const std::string package = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package";
    const Folder files(folder.empty() ? package + "/Data/data" : folder);
    const DataLoader load = [&files](const std::string& name, const Action<const DataFile&>& loaded) {
      std::optional<std::string> text = files.Read(name + ".json");
      // These the game reads in place.
      constexpr std::string_view compiled[] = {"ProtoDB", "Moves", "Bonds", "BattleShardData",
                                               "FindTableData"};
      if (text && std::ranges::find(compiled, name) != std::end(compiled)) {
        text = Json::Compiler::Compile(Parse(name + ".json", *text));
      }
      std::optional<TextAsset> asset;
      if (text) asset.emplace(*std::move(text));
      loaded({name + ".json", name, asset ? Ref<TextAsset>(&*asset) : nullptr});
    };
    for (const char* needed : {Files::protoDBFile, Files::heroStatsFile, Files::moveDataFile}) {
      if (!files.Has(std::string(needed) + ".json")) {
        throw std::runtime_error((folder.empty() ? package : folder) + " has no " + needed + ".json");
      }
    }
    protoDB.Load(load, Files::protoDBFile, {});
    progression.ReloadData(load);
    aiTuning.ReloadData(load);
    for (const std::string& path :
         {folder + "/GlobalConfig.txt", package + "/StreamingAssets/GlobalConfig.txt"}) {
      if (const std::optional<std::string> text = ReadFile(path)) {
        config.ParseFromJson(Parse(path, *text));
        break;
      }
    }
    Log::Unlisten({this, &Content::Hear});
    if (!_problem.empty()) throw std::runtime_error(_problem);
  }

  ProtoDBManager protoDB;
  ProgressionDataManager progression;
  GlobalConfigManager config;
  CombatAITuningDataManager aiTuning;

 private:
  // A battle can do without most tables, but not with one that does not read.
  void Hear(const std::string& text, const std::string&, LogKind kind) {
    if (kind == LogKind::Error && !text.ends_with("there is no such file")) _problem = text;
  }

  std::string _problem;
};

// Looks for what the game would pass over, and names its place.
class RecordCheck final : public Json::Reading {
 public:
  RecordCheck(std::string file, const Content& content) : _file(std::move(file)), _content(content) {}

  void Check(const Json::Value& record) {
    const std::unordered_set<std::string> attackers = CheckCharacters(record, "AttackerCharacters");
    const std::unordered_set<std::string> defenders = CheckCharacters(record, "DefenderCharacterData");
    Inside("Encounters", [&] {
      if (record["Encounters"].Size() == 0) Fail("there are none");
      std::vector<EncounterLayoutData> encounters;
      Json::FieldOf<std::vector<EncounterLayoutData>>::Read(encounters, record["Encounters"], *this);
      for (size_t i = 0; i < encounters.size(); ++i) {
        Inside(std::to_string(i), [&] {
          for (const EncounterCharacterSlotMapping& slot : encounters[i].Defenders) {
            if (!defenders.contains(slot.CharacterID))
              Fail("there is no defender \"" + slot.CharacterID + "\"");
          }
        });
      }
    });
  }

 private:
  void Problem(const std::string&) override {}  // members that only the server knows
  bool Converts(const char* expected) override { Fail(expected); }
  void Enter(std::string_view part) override { _place.emplace_back(part); }
  void Leave() override { _place.pop_back(); }

  template <class F>
  void Inside(const std::string& part, F look) {
    Enter(part);
    look();
    Leave();
  }

  [[noreturn]] void Fail(const std::string& text) const {
    std::string message = _file + ": ";
    for (const std::string& part : _place) message += part + (&part == &_place.back() ? ": " : "/");
    throw std::runtime_error(message + text);
  }

  std::unordered_set<std::string> CheckCharacters(const Json::Value& record, const std::string& key) {
    std::unordered_set<std::string> ids;
    Inside(key, [&] {
      if (record[key].Size() == 0) Fail("there are none");
      int32_t place = 0;
      for (const Json::Value& character : record[key].Elements()) {
        Inside(std::to_string(place++), [&] {
          CharacterInstance read({_content.protoDB, _content.progression, _content.config}, character);
          Json::TypeInfo::Of<CharacterInstance>().Read(&read, character, *this);
          if (!read.GetPrototype()) Fail("there is no character \"" + read.ProtoID() + "\"");
          if (read.GetMaxHP(read.Rank(), read.Level()) < 1) Fail("the character has no stats at its rank");
          if (!ids.insert(read.ID()).second) Fail("the id \"" + read.ID() + "\" is taken");
        });
      }
    });
    return ids;
  }

  std::string _file;
  const Content& _content;
  std::vector<std::string> _place;
};

struct Tally {
  int32_t battles = 0, conquered = 0, turns = 0, fewestTurns = maxTurns, mostTurns = 0, deaths = 0;

  void Add(const Tally& other) {
    battles += other.battles;
    conquered += other.conquered;
    turns += other.turns;
    fewestTurns = std::min(fewestTurns, other.fewestTurns);
    mostTurns = std::max(mostTurns, other.mostTurns);
    deaths += other.deaths;
  }
};

class Simulator {
 public:
  Simulator(Content& content, const Json::Value& record)
      : _design{content.protoDB, content.progression, content.config},
        _battle(record, _design, CharacterControllerType::PlayerAICharacterController,
                CharacterControllerType::AICharacterControllerV2),
        _model(std::make_unique<BattleModel>(BattleServices{_design, content.aiTuning, _events})) {
    _events.Setup(nullptr);
  }

  Tally Fight(int32_t seed, bool log) {
    _model->Random().SetSeed(seed);
    Random::SetSeed(static_cast<uint32_t>(seed));
    HeadlessBattle fight(*_model, _battle);
    while (fight.PlayTurn()) {
      if (log) std::cout << fight.DescribeTurn() << "\n";
      if (fight.Turns() == maxTurns) {
        throw std::runtime_error("With seed " + std::to_string(seed) + " the battle has no end");
      }
    }
    _events.Update(nullptr);
    const int32_t turns = fight.Turns();
    return {1, Result().Conquered, turns, turns, turns, Result().NumberOfDeath};
  }
  const BattleResultData& Result() const { return *_model->BattleResults(); }

 private:
  EventManager _events;
  DesignData _design;
  BattleInstance _battle;
  std::unique_ptr<BattleModel> _model;
};

// Each core gets a copy of everything that is loaded, and every so manieth battle.
Tally FightOnAllCores(Simulator& simulator, const Options& options) {
  const int32_t cores = std::min(static_cast<int32_t>(std::thread::hardware_concurrency()), options.times);
  int results[2];
  if (pipe(results) != 0) throw std::runtime_error("There is no pipe");
  for (int32_t core = 0; core < cores; ++core) {
    if (fork() != 0) continue;
    Tally own;
    try {
      for (int32_t i = core; i < options.times; i += cores) own.Add(simulator.Fight(options.seed + i, false));
    } catch (const std::exception& exception) {
      std::cerr << exception.what() << std::endl;
      _exit(1);
    }
    _exit(write(results[1], &own, sizeof own) == sizeof own ? 0 : 1);
  }
  close(results[1]);
  Tally all;
  for (Tally one; read(results[0], &one, sizeof one) == sizeof one;) all.Add(one);
  while (wait(nullptr) > 0) {
  }
  if (all.battles != options.times) throw std::runtime_error("Not every battle came to its end");
  return all;
}

void Run(const Options& options) {
  Content content(options.content);
  const std::optional<std::string> text = ReadFile(options.battle);
  if (!text) throw std::runtime_error(options.battle + " cannot be read");
  const Json::Value record = Parse(options.battle, *text);
  RecordCheck(options.battle, content).Check(record);
  Simulator simulator(content, record);

  Json::Builder printed;
  if (options.times == 1) {
    const Tally tally = simulator.Fight(options.seed, options.log);
    printed["result"] = simulator.Result().Store();
    printed["turns"] = tally.turns;
  } else {
    const Tally tally = FightOnAllCores(simulator, options);
    printed["battles"] = tally.battles;
    printed["conquered"] = tally.conquered;
    printed["turns"] = static_cast<float>(tally.turns) / static_cast<float>(tally.battles);
    printed["fewestTurns"] = tally.fewestTurns;
    printed["mostTurns"] = tally.mostTurns;
    printed["deaths"] = static_cast<float>(tally.deaths) / static_cast<float>(tally.battles);
  }
  std::cout << Json::Writer::Write(printed, false) << std::endl;
}

}  // namespace

int main(int count, char** arguments) {
  try {
    Run(Parse({arguments, static_cast<size_t>(count)}));
    return 0;
  } catch (const std::exception& exception) {
    std::cerr << exception.what() << std::endl;
    return 1;
  }
}
