#include <benchmark/benchmark.h>
#include <rapidjson/document.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>

#include "json/Parser.h"
#include "json/Writer.h"

// Reading and writing 2 MB of game data, beside RapidJSON's document in the same run.
namespace {

const std::string& GameData() {
  static const std::string text = [] {
    uint32_t random = 1;
    const auto pick = [&random](uint32_t count) {
      random = random * 1664525 + 1013904223;
      return (random >> 8) % count;
    };
    constexpr const char* affinities[] = {"Might", "Cunning", "Spirit", "Wild"};
    constexpr const char* targets[] = {"EnemyAll", "EnemySingle", "AllyLowestHealth", "Self"};
    Json::Value heroes = Json::Value::Object();
    for (int hero = 0; hero < 1150; ++hero) {
      const std::string id = "hero_" + std::to_string(hero);
      Json::Value moves = Json::Value::Array();
      for (int move = 0; move < 4; ++move) {
        moves.Append(
            Json::Value::Object({{"Id", id + "_move_" + std::to_string(move)},
                                 {"Name", "tf_" + id + "_move_" + std::to_string(move) + "_name"},
                                 {"Type", "DamageAbility"},
                                 {"TargetType", targets[pick(4)]},
                                 {"Cooldown", static_cast<int>(pick(5))},
                                 {"Multiplier", static_cast<float>(pick(3000)) / 1000},
                                 {"Tags", Json::Value::Array({"damage", "offense", targets[pick(4)]})},
                                 {"IsPassive", pick(4) == 0},
                                 {"Description", "Deals damage to \"the weakest\" enemy and\nstuns it."}}));
      }
      Json::Value growth = Json::Value::Array();
      for (int level = 0; level < 12; ++level) growth.Append(static_cast<float>(pick(1000000)) / 1000);
      heroes.SetItem(id,
                     Json::Value::Object({{"Id", id},
                                          {"Affinity", affinities[pick(4)]},
                                          {"Health", static_cast<int>(pick(20000))},
                                          {"Released", 1500000000000 + static_cast<int64_t>(pick(1u << 30))},
                                          {"Speed", static_cast<int>(pick(200))},
                                          {"Bond", Json::Value()},
                                          {"Growth", growth},
                                          {"Moves", moves}}));
    }
    return Json::Writer::Write(heroes);
  }();
  return text;
}

void Finish(benchmark::State& state) {
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * GameData().size()));
}

void Parse(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Json::Parser::Parse(GameData()));
  Finish(state);
}
BENCHMARK(Parse)->Unit(benchmark::kMillisecond);

void ParseRapidJson(benchmark::State& state) {
  for (auto _ : state) {
    rapidjson::Document document;
    document.Parse(GameData().data(), GameData().size());
    if (document.HasParseError()) state.SkipWithError("does not parse");
    benchmark::DoNotOptimize(document);
  }
  Finish(state);
}
BENCHMARK(ParseRapidJson)->Unit(benchmark::kMillisecond);

void Write(benchmark::State& state, bool pretty) {
  const Json::Value value = Json::Parser::Parse(GameData());
  for (auto _ : state) benchmark::DoNotOptimize(Json::Writer::Write(value, pretty));
  Finish(state);
}
BENCHMARK_CAPTURE(Write, Compact, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Write, Pretty, true)->Unit(benchmark::kMillisecond);

template <class Writer>
void WriteRapidJson(benchmark::State& state) {
  rapidjson::Document document;
  document.Parse(GameData().data(), GameData().size());
  for (auto _ : state) {
    rapidjson::StringBuffer buffer;
    Writer writer(buffer);
    document.Accept(writer);
    benchmark::DoNotOptimize(buffer.GetString());
  }
  Finish(state);
}
BENCHMARK(WriteRapidJson<rapidjson::Writer<rapidjson::StringBuffer>>)->Unit(benchmark::kMillisecond);
BENCHMARK(WriteRapidJson<rapidjson::PrettyWriter<rapidjson::StringBuffer>>)->Unit(benchmark::kMillisecond);

}  // namespace
