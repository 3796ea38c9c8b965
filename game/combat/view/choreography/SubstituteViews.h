#pragma once

#include "game/combat/sim/IBattleSim.h"
#include "game/combat/view/choreography/ChoreographySequencer.h"

// Substitutes for battles that run without their full view, or without their simulation.

// Accepts every move, but shows nothing.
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

// Skips the moves, but shows combatants that appear or leave.
class FakeChoreographySequencer final : public ChoreographySequencer {
 public:
  using ChoreographySequencer::ChoreographySequencer;

  bool CanExecuteMove() const override { return true; }
  void ExecuteMove(const MoveHistory&) override {}
};

// There are no turns while a developer tries out choreographies.
class ChoreographyToolSimHandle final : public IBattleSim {
 public:
  ChoreographyToolSimHandle(BattleModel&, const class BattleInstance&, const std::vector<std::string>&,
                            const std::vector<std::string>&) {}

  void Update() override {}
  void OnRecall() override {}
};
