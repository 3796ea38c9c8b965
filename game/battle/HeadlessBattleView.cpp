#include "game/battle/HeadlessBattleView.h"

#include "game/combat/sim/ArenaManager.h"

HeadlessBattleView::HeadlessBattleView(OstrelApp&, BattleModel& battleModel) : _battleModel(battleModel) {
  _battleModel.Events().AddListener(this, BattleWords::CombatBeginEncounterEvent);
  _battleModel.Events().AddListener(this, ArenaManager::SimArenaFinishEvent);
}

HeadlessBattleView::~HeadlessBattleView() {
  _battleModel.Events().DetachListener(this, BattleWords::CombatBeginEncounterEvent);
  _battleModel.Events().DetachListener(this, ArenaManager::SimArenaFinishEvent);
}

// Whoever falls after a last move dies only when a view has come to it.
void HeadlessBattleView::ExecuteMove(const MoveHistory& moveHistory) {
  _battleModel.ShowUnseen(moveHistory);
}

bool HeadlessBattleView::HandleEvent(const IEvent& event) {
  EventManager& events = _battleModel.Events();
  if (event.Is(BattleWords::CombatBeginEncounterEvent))
    events.QueueEvent(BattleWords::CombatFinishedTransitionEvent);
  if (event.Is(ArenaManager::SimArenaFinishEvent))
    events.QueueEvent(BattleWords::AllCombatPerformanceEndedEventName, true);
  return false;
}
