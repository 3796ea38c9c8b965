#include "game/combat/sim/HeadlessBattle.h"

namespace {

BattleModel& Started(BattleModel& model, const BattleInstance& battleInstance) {
  model.OnStartBattle(battleInstance, true);
  return model;
}

}  // namespace

HeadlessBattle::HeadlessBattle(BattleModel& model, const BattleInstance& battleInstance)
    : _model(Started(model, battleInstance)), _arena(model, battleInstance) {
  _model.Events().AddListener(this, BattleManager::CombatBeginEncounterEvent);
  _model.Events().AddListener(this, BattleManager::CombatantBeginsTurnEventName);
  _model.Events().TriggerEvent(BattleManager::CombatBeginEvent);
}

HeadlessBattle::~HeadlessBattle() {
  _model.Events().DetachListener(this, BattleManager::CombatBeginEncounterEvent);
  _model.Events().DetachListener(this, BattleManager::CombatantBeginsTurnEventName);
}

bool HeadlessBattle::HandleEvent(const IEvent& event) {
  if (event.Is(BattleManager::CombatBeginEncounterEvent)) {
    // There is no way to be shown.
    _model.Events().TriggerEvent(BattleManager::CombatFinishedTransitionEvent);
  } else if (const auto* combatant = event.Read(BattleManager::CombatantBeginsTurnEventName)) {
    _combatant = *combatant;
    ++_turns;
  }
  return false;
}

bool HeadlessBattle::PlayTurn() {
  // A frame may fill the meters, another one end an encounter, but then something must happen.
  constexpr int patience = 3;
  _histories.clear();
  const int32_t turnsBefore = _turns;
  for (int idle = 0; _turns == turnsBefore; ++idle) {
    if (ShowHistories()) idle = 0;
    if (!_arena.IsRunning()) return false;
    if (idle > patience) throw std::runtime_error("Nobody can act any more");
    _arena.Update();
  }
  ShowHistories();
  return true;
}

bool HeadlessBattle::ShowHistories() {
  const size_t before = _histories.size();
  while (std::shared_ptr<MoveHistory> history = _model.PlayMoveHistoryUnseen()) {
    _histories.push_back(std::move(history));
  }
  return _histories.size() > before;
}
