#pragma once

#include "game/cellar/EventManager.h"
#include "game/combat/view/IBattleView.h"

class BattleModel;
class OstrelApp;

// Shows nothing: every move, every change of waves and the battle's end are over at once.
class HeadlessBattleView final : public Tracked, public IBattleView, public IEventListener {
 public:
  HeadlessBattleView(OstrelApp& app, BattleModel& battleModel);
  ~HeadlessBattleView() override;

  void Update() override {}
  bool CanExecuteMove() const override { return true; }
  void ExecuteMove(const MoveHistory& moveHistory) override;
  bool HandleEvent(const IEvent& event) override;

 private:
  BattleModel& _battleModel;
};
