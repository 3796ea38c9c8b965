#include "game/battle/HeadlessBattleView.h"

#include "game/combat/sim/ArenaManager.h"

HeadlessBattleView::HeadlessBattleView(OstrelApp&, BattleModel& battleModel) : _battleModel(battleModel) {
  EventManager& events = battleModel.Events();
  const auto goOn = [&events] { events.QueueEvent(BattleWords::CombatFinishedTransitionEvent); };
  const auto end = [&events] { events.QueueEvent(BattleWords::AllCombatPerformanceEndedEventName, true); };
  _heard.On(events, BattleWords::CombatBeginEncounterEvent, {this, goOn});
  _heard.On(events, ArenaManager::SimArenaFinishEvent, {this, end});
}

// A combatant that falls after a last move dies only when a view has shown this.
void HeadlessBattleView::ExecuteMove(const MoveHistory& moveHistory) {
  _battleModel.ShowUnseen(moveHistory);
}
