#pragma once

#include "game/combat/sim/ArenaManager.h"

// Fights a battle without a view, as fast as possible. Both sides need controllers that decide by themselves.
class HeadlessBattle final : public Tracked {
 public:
  // The battle begins at once.
  HeadlessBattle(BattleModel& model, const BattleInstance& battleInstance,
                 std::vector<std::string> attackerMoves = {}, std::vector<std::string> defenderMoves = {});

  // Plays the next turn and everything that follows from it. Returns false once the battle is over; the model
  // then has the results. Throws if nobody can act any more.
  bool PlayTurn();

  int32_t Turns() const { return _model.Turns(); }
  CombatantInstance& Combatant() const { return *_model.LastToAct(); }  // whose turn it was
  const MoveHistoryList& Histories() const { return *_histories; }  // of the last turn, and right before it
  void ForgetHistories() { _histories->clear(); }                   // as the next turn does
  ArenaManager& Arena() { return _arena; }
  // One line: who did what to whom, with which outcome, and everybody's health and meter afterwards.
  std::string DescribeTurn() const;

 private:
  bool ShowHistories();

  BattleModel& _model;
  ArenaManager _arena;
  Borrowed<MoveHistoryList> _histories;
  Listening _heard;
};
