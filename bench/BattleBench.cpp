#include <benchmark/benchmark.h>

#include "tools/simulate/BattleContent.h"
#include "tools/simulate/Simulator.h"

// Battles of the game's own heroes, with all their passives. Run from the root of the repository.
namespace {

struct Memory {
  int64_t allocations = 0;
  int64_t frees = 0;
  int64_t moveHistories = 0;  // allocations of their size
  size_t lastSize = 0;
};
thread_local Memory memory;
size_t moveHistorySize = 0;

std::string PathOf(const char* battle) {
  return "tools/simulate/battles/" + std::string(battle) + ".json";
}

// Plays whole battles, from the record to the result, each with another seed.
void Battle(benchmark::State& state, const char* battle) {
  const BattleContent content;
  Simulator simulator(content, content.ReadBattle(PathOf(battle)));
  Tally tally;
  for (auto _ : state) tally.Add(simulator.Fight(static_cast<int32_t>(tally.battles)));
  state.counters["turns"] = static_cast<double>(tally.turns) / static_cast<double>(tally.battles);
}
BENCHMARK_CAPTURE(Battle, FourAgainstFour, "even")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Battle, HeroesAgainstHeroes, "heroes")->Unit(benchmark::kMicrosecond);

bool AddsAnEffect(const MoveHistoryList& histories) {
  return std::ranges::any_of(histories, [](const auto& history) {
    return std::ranges::any_of(history->abilityHistoryList, [](const AbilityHistory& ability) {
      return ability.abilityType.starts_with("Apply");
    });
  });
}

// "besides" counts the allocations of turns that add no effect, without those of their histories. How many
// belong to the histories is seen when these are freed. Only the history of a move that did nothing is freed
// earlier, and is recognized by its size.
void AllocationsOfATurn(benchmark::State& state, const char* battle) {
  const BattleContent content;
  Simulator simulator(content, content.ReadBattle(PathOf(battle)));
  benchmark::DoNotOptimize(std::make_shared<MoveHistory>());
  moveHistorySize = memory.lastSize;
  constexpr int32_t seeds = 50;
  for (int32_t seed = 0; seed < 2 * seeds; ++seed) simulator.Fight(seed % seeds);  // fills the pools

  int64_t turns = 0, inHistories = 0, besides = 0;
  int32_t seed = 0;
  for (auto _ : state) {
    HeadlessBattle fight = simulator.Begin(seed++ % seeds);
    fight.PlayTurn();  // includes everything before the first turn
    fight.ForgetHistories();
    for (Memory before = memory; fight.PlayTurn(); before = memory) {
      const Memory after = memory;
      const bool addsAnEffect = AddsAnEffect(fight.Histories());
      const int64_t idle = after.moveHistories - before.moveHistories - std::ssize(fight.Histories());
      fight.ForgetHistories();
      if (addsAnEffect) continue;
      const int64_t own = memory.frees - after.frees + idle;
      ++turns;
      inHistories += own;
      besides += after.allocations - before.allocations - own;
    }
  }
  state.counters["turns"] = static_cast<double>(turns);
  state.counters["inHistoriesPerTurn"] = static_cast<double>(inHistories) / static_cast<double>(turns);
  state.counters["besides"] = static_cast<double>(besides);
}
BENCHMARK_CAPTURE(AllocationsOfATurn, FourAgainstFour, "even")->Iterations(50);
BENCHMARK_CAPTURE(AllocationsOfATurn, HeroesAgainstHeroes, "heroes")->Iterations(50);

}  // namespace

void* operator new(size_t size) {
  ++memory.allocations;
  memory.moveHistories += size == moveHistorySize;
  memory.lastSize = size;
  if (void* block = std::malloc(size)) return block;
  throw std::bad_alloc();
}

[[gnu::noinline]] void operator delete(void* block) noexcept {
  memory.frees += block != nullptr;
  std::free(block);
}

[[gnu::noinline]] void operator delete(void* block, size_t) noexcept {
  operator delete(block);
}
