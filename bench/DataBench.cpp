#include <benchmark/benchmark.h>

#include "engine/content/Resources.h"
#include "game/data/records/ProtoDBManager.h"
#include "json/Compiler.h"
#include "json/Parser.h"

// Opening the database creates no records. Only the check of the file, which reads all its bytes, takes
// longer in a larger world.
namespace {

// Battles of a few fields each.
Json::Value SmallRecords(int64_t count) {
  const Json::Value battles = Json::Value::Object();
  for (int64_t i = 0; i < count; ++i) {
    const std::string id = "battle_" + std::to_string(i);
    battles.SetItem(id, Json::Value::Object({{"Name", id + "_name"},
                                             {"Arena", "arena_terrace"},
                                             {"XP", i % 90},
                                             {"Encounters", Json::Value::Array({Json::Value::Object()})}}));
  }
  return Json::Value::Object({{"ScriptedBattle", battles}});
}

// Copies of the game's own records, under new ids.
Json::Value WorldRecords(int64_t count) {
  const Json::Value world = Json::Parser::ParseFile(Resources::Package() + "/Data/data/ProtoDB.json");
  const Json::Value database = Json::Value::Object();
  for (int64_t made = 0; made < count;) {
    for (const auto [category, records] : world.Members()) {
      if (!database.Has(category)) database.SetItem(category, Json::Value::Object());
      for (const auto [id, record] : records.Members()) {
        if (made < count) database[category].SetItem(std::string(id) + "_" + std::to_string(made++), record);
      }
    }
  }
  return database;
}

// Opens a file that has been checked.
void OpenDatabase(benchmark::State& state, Json::Value (*records)(int64_t)) {
  const Json::Value database = Json::Compiler::Parse(Json::Compiler::Compile(records(state.range(0))));
  for (auto _ : state) {
    ProtoDBManager protoDB;
    protoDB.Open(database);
    benchmark::DoNotOptimize(protoDB);
  }
}

// Loads the file as the game does at its start, with the check of every byte.
void LoadDatabase(benchmark::State& state, Json::Value (*records)(int64_t)) {
  TextAsset file(Json::Compiler::Compile(records(state.range(0))));
  const DataLoader load = [&file](const std::string& name, const Action<const DataFile&>& loaded) {
    loaded({"", name, &file});
  };
  for (auto _ : state) {
    ProtoDBManager protoDB;
    protoDB.Load(load, "ProtoDB", nullptr);
    benchmark::DoNotOptimize(protoDB);
  }
  state.counters["bytes"] = static_cast<double>(file.Text().size());
}

BENCHMARK_CAPTURE(OpenDatabase, world, &WorldRecords)->Arg(500)->Arg(5000);
BENCHMARK_CAPTURE(LoadDatabase, small, &SmallRecords)->Arg(500)->Arg(5000);
BENCHMARK_CAPTURE(LoadDatabase, world, &WorldRecords)->Arg(500)->Arg(5000);

}  // namespace
