#include <benchmark/benchmark.h>

#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "json/Compiler.h"

// Opening a database costs the same with 500 records as with 5000.
namespace {

Json::Value Database(int64_t records) {
  const Json::Value battles = Json::Value::Object();
  for (int64_t i = 0; i < records; ++i) {
    const std::string id = "battle_" + std::to_string(i);
    battles.SetItem(id, Json::Value::Object({{"Name", id + "_name"},
                                             {"Arena", "arena_terrace"},
                                             {"XP", i % 90},
                                             {"Encounters", Json::Value::Array({Json::Value::Object()})}}));
  }
  return Json::Value::Object({{"ScriptedBattle", battles}});
}

void OpenDatabase(benchmark::State& state) {
  const std::string file = Json::Compiler::Compile(Database(state.range(0)));
  const Json::Value database = Json::Compiler::Parse(file);
  for (auto _ : state) {
    ProtoDBManager protoDB;
    protoDB.Open(database);
    benchmark::DoNotOptimize(protoDB.GetPrototype<ScriptedBattlePrototype>("battle_77"));
  }
}
BENCHMARK(OpenDatabase)->Arg(500)->Arg(5000);

// With the check of every byte, as for a file that has just been downloaded.
void CheckAndOpenDatabase(benchmark::State& state) {
  const std::string file = Json::Compiler::Compile(Database(state.range(0)));
  for (auto _ : state) {
    ProtoDBManager protoDB;
    protoDB.Open(Json::Compiler::Parse(file));
    benchmark::DoNotOptimize(protoDB.GetPrototype<ScriptedBattlePrototype>("battle_77"));
  }
}
BENCHMARK(CheckAndOpenDatabase)->Arg(500)->Arg(5000);

}  // namespace
