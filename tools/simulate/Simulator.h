#pragma once

#include "game/combat/sim/HeadlessBattle.h"

class BattleContent;

// How some battles went.
struct Tally {
  int64_t battles = 0, conquered = 0, turns = 0, deaths = 0;
  std::array<int64_t, 4> stars = {};  // how often it was lost, or won with one, two or three of them
  int32_t fewestTurns = std::numeric_limits<int32_t>::max(), mostTurns = 0;

  void Add(const Tally& other);
};

// Fights the battle of one record as often as it is asked to, both sides under the AI, or the heroes by hand.
class Simulator {
 public:
  Simulator(const BattleContent& content, const Json::Value& record, bool byHand = false);

  // The seed is that of both generators. Whoever wants to play the turns one by one begins here.
  HeadlessBattle Begin(int32_t seed);
  // To its end; throws if it has none. The log gets a line for each turn.
  Tally Fight(int32_t seed, std::vector<std::string>* log = nullptr);
  // With the seeds counted up from the first.
  Tally FightOnAllCores(int32_t firstSeed, int32_t times);

  const BattleResultData& Result() const { return *_model->BattleResults(); }  // of the last one fought here

 private:
  EventManager _events;
  BattleInstance _battle;
  bool _byHand;
  std::vector<std::string> _attackerMoves, _defenderMoves;  // with which the battle begins
  std::unique_ptr<BattleModel> _model;
};
