#include "game/combat/sim/HeadlessBattle.h"

#include "json/Text.h"

namespace {

BattleModel& Started(BattleModel& model, const BattleInstance& battleInstance) {
  model.OnStartBattle(battleInstance, true);
  return model;
}

}  // namespace

HeadlessBattle::HeadlessBattle(BattleModel& model, const BattleInstance& battleInstance,
                               std::vector<std::string> attackerMoves, std::vector<std::string> defenderMoves)
    : _model(Started(model, battleInstance)),
      _arena(model, battleInstance, std::move(attackerMoves), std::move(defenderMoves)) {
  // The way from wave to wave is not shown, so the battle goes on at once.
  const auto goOn = [this] { _model.Events().TriggerEvent(BattleWords::CombatFinishedTransitionEvent); };
  _heard.On(_model.Events(), BattleWords::CombatBeginEncounterEvent, {this, goOn});
  _model.Events().TriggerEvent(BattleWords::CombatBeginEvent);
}

bool HeadlessBattle::PlayTurn() {
  // One update may only fill the meters, another only end an encounter, but then something must happen.
  constexpr int patience = 3;
  ForgetHistories();
  const int32_t turnsBefore = Turns();
  for (int idle = 0; Turns() == turnsBefore; ++idle) {
    if (ShowHistories()) idle = 0;
    if (!_arena.IsRunning()) return false;
    if (idle > patience) throw std::runtime_error("Nobody can act any more");
    _arena.Update();
  }
  ShowHistories();
  return true;
}

bool HeadlessBattle::ShowHistories() {
  const size_t before = _histories->size();
  while (std::shared_ptr<MoveHistory> history = _model.PlayMoveHistoryUnseen()) {
    _histories->push_back(std::move(history));
  }
  return _histories->size() > before;
}

std::string HeadlessBattle::DescribeTurn() const {
  std::string line = std::to_string(Turns()) + ". " + Combatant().Id();
  for (const auto& history : *_histories) {
    line += " | " + history->actorId + " " + std::string(history->moveId) + ":";
    for (const AbilityHistory& ability : history->abilityHistoryList) {
      line.append(" ").append(ability.abilityType);
      for (const ExecutionHistory& execution : ability.executionList) {
        line += " " + execution.targetId + " " + std::string(Json::NameOf(execution.executionResult)) + " " +
                std::to_string(execution.value);
      }
    }
  }
  line += " |";
  const Borrowed<CombatantList> everybody;
  _model.GetCurrentCombatants(*everybody);
  for (const CombatantInstance* combatant : *everybody) {
    line += " " + combatant->Id() + " " + std::to_string(combatant->CurrentHealth()) + " " +
            Json::FormatFloat(combatant->CurrentSpeed());
  }
  return line;
}
