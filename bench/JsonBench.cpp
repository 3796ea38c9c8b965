#include <benchmark/benchmark.h>
#include <rapidjson/document.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>

#include <filesystem>

#include "json/Compiler.h"
#include "json/Converter.h"
#include "json/File.h"
#include "json/Parser.h"
#include "json/Writer.h"

// Reading and writing 2 MB of game data, compared with RapidJSON in the same run.
namespace {

thread_local int64_t allocations = 0;

const Json::Value& GameData() {
  static const Json::Value data = [] {
    uint32_t random = 1;
    const auto pick = [&random](uint32_t count) {
      random = random * 1664525 + 1013904223;
      return (random >> 8) % count;
    };
    constexpr const char* affinities[] = {"Might", "Cunning", "Spirit", "Wild"};
    constexpr const char* targets[] = {"EnemyAll", "EnemySingle", "AllyLowestHealth", "Self"};
    Json::Value heroes = Json::Value::Object();
    for (int hero = 0; hero < 1600; ++hero) {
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
    return heroes;
  }();
  return data;
}

const std::string& GameText(bool pretty) {
  static const std::string texts[] = {Json::Writer::Write(GameData(), false),
                                      Json::Writer::Write(GameData())};
  return texts[pretty];
}

// Texts with only one kind of content each. None may take longer than with RapidJSON.
enum Kind { LargeObjects, Integers, LongFloats, Foreign, KindCount };

const std::string& TextOf(Kind kind) {
  static const std::array<std::string, KindCount> texts = [] {
    uint64_t random = 7;
    const auto next = [&random] { return random = random * 6364136223846793005 + 1442695040888963407; };
    std::array<std::string, KindCount> made;
    made[LargeObjects] = "[";
    for (int object = 0; object < 10; ++object) {
      made[LargeObjects] += object ? ",{" : "{";
      for (int member = 0; member < 5000; ++member)
        made[LargeObjects] +=
            (member ? ",\"" : "\"") + std::to_string(next() >> 20) + "\":" + std::to_string(member);
      made[LargeObjects] += "}";
    }
    made[Integers] = made[LongFloats] = made[Foreign] = "[0";
    for (int i = 0; i < 100000; ++i) {
      made[Integers] += "," + std::to_string(static_cast<int32_t>(next() >> 32) >> (i % 24));
      char digits[32];
      std::snprintf(digits, sizeof digits, ",%.17g",
                    static_cast<double>(next() >> 11) / 9007199254740992.0 * 1000);
      made[LongFloats] += digits;
      made[Foreign] += ",\"\u4f60\u597d\u4e16\u754c\u6e38\u620f\u82f1\u96c4\u6280\u80fd\"";
    }
    for (std::string& text : made) text += "]";
    return made;
  }();
  return texts[kind];
}

void Finish(benchmark::State& state, bool pretty) {
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * GameText(pretty).size()));
}

void Parse(benchmark::State& state, bool pretty) {
  const std::string& text = GameText(pretty);
  for (auto _ : state) benchmark::DoNotOptimize(Json::Parser::Parse(text));
  Finish(state, pretty);
}

void ParseRapidJson(benchmark::State& state, bool pretty) {
  const std::string& text = GameText(pretty);
  for (auto _ : state) {
    rapidjson::Document document;
    document.Parse(text.data(), text.size());
    if (document.HasParseError()) state.SkipWithError("does not parse");
    benchmark::DoNotOptimize(document);
  }
  Finish(state, pretty);
}

void ParseKind(benchmark::State& state, Kind kind) {
  const std::string& text = TextOf(kind);
  for (auto _ : state) benchmark::DoNotOptimize(Json::Parser::Parse(text));
}

void ParseKindRapidJson(benchmark::State& state, Kind kind) {
  const std::string& text = TextOf(kind);
  for (auto _ : state) {
    rapidjson::Document document;
    document.Parse(text.data(), text.size());
    benchmark::DoNotOptimize(document);
  }
}

// Opens a compiled file, to compare that with parsing its text.
void OpenCompiled(benchmark::State& state) {
  const std::string file = Json::Compiler::Compile(GameData());
  for (auto _ : state) benchmark::DoNotOptimize(Json::Compiler::Parse(file));
}

void Write(benchmark::State& state, bool pretty) {
  const Json::Value value = Json::Parser::Parse(GameText(false));
  for (auto _ : state) benchmark::DoNotOptimize(Json::Writer::Write(value, pretty));
  Finish(state, pretty);
}

void WriteRapidJson(benchmark::State& state, bool pretty) {
  rapidjson::Document document;
  document.Parse(GameText(false).data(), GameText(false).size());
  for (auto _ : state) {
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> compactWriter(buffer);
    rapidjson::PrettyWriter<rapidjson::StringBuffer> prettyWriter(buffer);
    if (pretty)
      document.Accept(prettyWriter);
    else
      document.Accept(compactWriter);
    benchmark::DoNotOptimize(buffer.GetString());
  }
  Finish(state, pretty);
}

void ReadMember(benchmark::State& state, bool compiled) {
  const Json::Value data = compiled ? Json::Compiler::Parse(Json::Compiler::Compile(GameData())) : GameData();
  const Json::Value hero = data["hero_777"];
  const auto read = [&hero] { return Json::Converter::AsInt(hero["Health"], 0); };
  for (auto _ : state) benchmark::DoNotOptimize(read());
  const int64_t before = allocations;
  benchmark::DoNotOptimize(read());
  const int64_t made = allocations - before;
  state.counters["allocations"] = static_cast<double>(made);
}

BENCHMARK_CAPTURE(ReadMember, plain, false);
BENCHMARK_CAPTURE(ReadMember, compiled, true);
BENCHMARK_CAPTURE(Parse, compact, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ParseRapidJson, compact, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Parse, pretty, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ParseRapidJson, pretty, true)->Unit(benchmark::kMillisecond);
#define KIND(kind)                                                         \
  BENCHMARK_CAPTURE(ParseKind, kind, kind)->Unit(benchmark::kMillisecond); \
  BENCHMARK_CAPTURE(ParseKindRapidJson, kind, kind)->Unit(benchmark::kMillisecond)
KIND(LargeObjects);
KIND(Integers);
KIND(LongFloats);
KIND(Foreign);
BENCHMARK(OpenCompiled)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Write, compact, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(WriteRapidJson, compact, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Write, pretty, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(WriteRapidJson, pretty, true)->Unit(benchmark::kMillisecond);

}  // namespace

#ifndef __SANITIZE_ADDRESS__
// Counts the allocations of the C library, which include those of `new`.
extern "C" void* __libc_malloc(size_t size);
extern "C" void* malloc(size_t size) {
  ++allocations;
  return __libc_malloc(size);
}
#endif
