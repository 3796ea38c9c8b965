#pragma once

#include "game/combat/sim/HeadlessBattle.h"

class BattleContent;

// The results of some battles.
struct Tally {
  int64_t battles = 0, conquered = 0, turns = 0, deaths = 0;
  std::array<int64_t, 4> stars = {};  // how often the battle was lost, or won with one, two or three stars
  int32_t fewestTurns = std::numeric_limits<int32_t>::max(), mostTurns = 0;

  void Add(const Tally& other);
};

// Fights the battle of one record many times. The AI plays both sides, or a Hand plays the heroes.
class Simulator {
 public:
  Simulator(const BattleContent& content, const Json::Value& record, bool byHand = false);

  // Both random generators get this seed. Use this to play the turns one by one.
  HeadlessBattle Begin(int32_t seed);
  // Fights a battle to its end; throws if it has none. The log gets a line for each turn.
  Tally Fight(int32_t seed, std::vector<std::string>* log = nullptr);
  // Fights battles with consecutive seeds.
  Tally FightOnAllCores(int32_t firstSeed, int32_t times);

  const BattleResultData& Result() const { return *_model->BattleResults(); }  // of the last one fought here

 private:
  EventManager _events;
  BattleInstance _battle;
  bool _byHand;
  std::vector<std::string> _attackerMoves, _defenderMoves;  // at the start of the battle
  std::unique_ptr<BattleModel> _model;
};
