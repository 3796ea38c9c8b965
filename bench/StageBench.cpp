#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/drawing/Graphics.h"
#include "engine/objects/World.h"
#include "tools/look/PrivateGame.h"
#include "tools/look/Rehearsal.h"

// A frame of a battle of four against four, with its screens, while the moves follow each other without a
// break. This is the game's own work, without the driver's. "slowest" is the slowest frame, which shows the
// cost of using an effect for the first time. Run this from the root of the repository.
namespace {

void FrameOfABattle(benchmark::State& state) {
  constexpr const char* moves[] = {"ashka_red_ribbon",  "tallow_drip",          "selwyn_thunderhead",
                                   "skirl_cutpurse",    "brannoch_closed_gate", "mire_sink",
                                   "pell_the_way_home", "husk_stand_guard",     "ashka_cliff_dance",
                                   "selwyn_headwind",   "brannoch_knock",       "pell_warm_soup"};
  const PrivateGame game;
  Rehearsal rehearsal(&PrivateGame::Step);
  rehearsal.Begin({{"ashka", "selwyn", "brannoch", "pell"}, {"husk", "skirl", "mire", "tallow"}});
  if (!Graphics::Open({})) return state.SkipWithError("there is nothing to draw with");
  for (int32_t frame = 0; frame < 60; ++frame) PrivateGame::Step();

  size_t played = 0;
  double slowest = 0;
  for (auto _ : state) {
    const std::clock_t began = std::clock();  // processor time, since others may use the machine, too
    if (Rehearsal::IsAtRest()) rehearsal.Cue(moves[played++ % std::size(moves)]);
    World::Frame(PrivateGame::Frame);
    slowest = std::max(slowest, 1000.0 * static_cast<double>(std::clock() - began) / CLOCKS_PER_SEC);
  }
  state.counters["moves"] = static_cast<double>(played);
  state.counters["slowest"] = slowest;
  Graphics::Rest();  // or the benchmarks after this one would draw too
}
BENCHMARK(FrameOfABattle)->Unit(benchmark::kMillisecond)->Iterations(4000);

}  // namespace
