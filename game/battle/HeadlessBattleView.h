#pragma once

#include "game/cellar/Listening.h"
#include "game/combat/view/IBattleView.h"

class BattleModel;
class OstrelApp;

// Shows nothing: moves, changes of waves and the end of the battle are over at once.
class HeadlessBattleView final : public Tracked, public IBattleView {
 public:
  HeadlessBattleView(OstrelApp& app, BattleModel& battleModel);

  void Update() override {}
  bool CanExecuteMove() const override { return true; }
  void ExecuteMove(const MoveHistory& moveHistory) override;

 private:
  BattleModel& _battleModel;
  Listening _heard;
};
