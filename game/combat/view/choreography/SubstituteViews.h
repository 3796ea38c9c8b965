#pragma once

#include "game/combat/sim/IBattleSim.h"
#include "game/combat/view/choreography/ChoreographySequencer.h"

// Stand-ins for a battle that runs without its whole view, or without its simulation.

// Takes every move, and shows nothing at all.
class HeadlessChoreographySequencer final : public IChoreographySequencer {
 public:
  HeadlessChoreographySequencer(OstrelApp&, BattleModel&) {}

  void Update() override {}
  bool CanExecuteMove() const override { return true; }
  void ExecuteMove(const MoveHistory&) override {}
  void BeginBulkExecuteChoreography() override {}
  void AddBulkExecuteChoreography(const std::string&, const std::string&, const std::vector<std::string>&,
                                  bool) override {}
  void EndBulkExecuteChoreography(bool) override {}
};

// Skips the moves, but shows who comes and goes.
class FakeChoreographySequencer final : public ChoreographySequencer {
 public:
  using ChoreographySequencer::ChoreographySequencer;

  bool CanExecuteMove() const override { return true; }
  void ExecuteMove(const MoveHistory&) override {}
};

// No turn passes while choreographies are tried out.
class ChoreographyToolSimHandle final : public IBattleSim {
 public:
  ChoreographyToolSimHandle(BattleModel&, const class BattleInstance&, const std::vector<std::string>&,
                            const std::vector<std::string>&) {}

  void Update() override {}
  void OnRecall() override {}
};
