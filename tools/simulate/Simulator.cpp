#include "tools/simulate/Simulator.h"

#include <sched.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <iostream>

#include "engine/base/Random.h"
#include "game/profile/BattleSpecialConditionsData.h"
#include "tools/simulate/BattleContent.h"
#include "tools/simulate/Hand.h"

namespace {

constexpr int32_t maxTurns = 10000;

int32_t UsableCores() {
  cpu_set_t cores;
  return sched_getaffinity(0, sizeof cores, &cores) == 0 ? CPU_COUNT(&cores) : 1;
}

// The memory that the processes share. Each process takes the next battles when it has finished its last
// ones, so a core that is busy with other work does not delay the others.
struct Board {
  static constexpr int64_t battlesAtOnce = 8;

  std::atomic<int64_t> taken = 0;
  std::array<Tally, CPU_SETSIZE> tallies;

  static std::shared_ptr<Board> Make() {
    void* memory = mmap(nullptr, sizeof(Board), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::runtime_error("There is no memory to share");
    return {new (memory) Board, [](Board* board) { munmap(board, sizeof(Board)); }};
  }
};

}  // namespace

void Tally::Add(const Tally& other) {
  battles += other.battles;
  conquered += other.conquered;
  for (size_t i = 0; i < stars.size(); ++i) stars[i] += other.stars[i];
  turns += other.turns;
  deaths += other.deaths;
  fewestTurns = std::min(fewestTurns, other.fewestTurns);
  mostTurns = std::max(mostTurns, other.mostTurns);
}

Simulator::Simulator(const BattleContent& content, const Json::Value& record, bool byHand)
    : _battle(record, content.Design(), CharacterControllerType::PlayerAICharacterController,
              CharacterControllerType::AICharacterControllerV2),
      _byHand(byHand) {
  _events.Setup(nullptr);
  _model = std::make_unique<BattleModel>(BattleServices{content.Design(), content.AITuning(), _events});
  if (const auto conditions =
          content.Design().progression.BattleSpecialConditionsData().GetBattleSpecialConditions(
              _battle.ScriptedBattle)) {
    _attackerMoves.assign(conditions->AttackerMoves.begin(), conditions->AttackerMoves.end());
    _defenderMoves.assign(conditions->DefenderMoves.begin(), conditions->DefenderMoves.end());
  }
}

HeadlessBattle Simulator::Begin(int32_t seed) {
  _events.Update(nullptr);  // removes the listeners of the last battle
  _model->Random().SetSeed(seed);
  Random::SetSeed(static_cast<uint32_t>(seed));
  return HeadlessBattle(*_model, _battle, _attackerMoves, _defenderMoves);
}

Tally Simulator::Fight(int32_t seed, std::vector<std::string>* log) {
  HeadlessBattle fight = Begin(seed);
  if (_byHand) {
    for (const auto& hero : _model->Attackers()->TeamMembers()) hero->SetController(std::make_unique<Hand>());
  }
  while (fight.PlayTurn()) {
    if (log) log->push_back(fight.DescribeTurn());
    if (fight.Turns() == maxTurns)
      throw std::runtime_error("With seed " + std::to_string(seed) + " the battle has no end");
  }
  Tally tally{1, Result().Conquered, fight.Turns(), Result().NumberOfDeath};
  ++tally.stars.at(Result().Conquered ? static_cast<size_t>(Result().CombatRating()) : 0);
  tally.fewestTurns = tally.mostTurns = fight.Turns();
  return tally;
}

// Each core gets a copy of everything that is loaded.
Tally Simulator::FightOnAllCores(int32_t firstSeed, int32_t times) {
  const std::shared_ptr<Board> board = Board::Make();
  const auto fightSome = [&] {
    Tally own;
    for (int64_t first; (first = board->taken.fetch_add(Board::battlesAtOnce)) < times;) {
      for (int64_t i = first; i < std::min<int64_t>(first + Board::battlesAtOnce, times); ++i) {
        own.Add(Fight(static_cast<int32_t>(firstSeed + i)));
      }
    }
    return own;
  };
  const int32_t cores = std::min(UsableCores(), times);
  for (int32_t core = 0; core < cores; ++core) {
    if (fork() != 0) continue;
    try {
      board->tallies[core] = fightSome();
    } catch (const std::exception& exception) {
      board->taken = times;
      std::cerr << exception.what() << std::endl;
    }
    _exit(0);
  }
  while (wait(nullptr) > 0) {
  }
  Tally all;
  for (int32_t core = 0; core < cores; ++core) all.Add(board->tallies[core]);
  if (all.battles != times) throw std::runtime_error("Not every battle came to its end");
  return all;
}
