#include "game/battle/BattleKind.h"

#include "game/analytics/TrackingManager.h"
#include "game/combat/sim/BattleInstance.h"

std::string BattleKind::SpecialConditionsOf(const BattleInstance& battle) const {
  return battle.ScriptedBattle;
}

std::optional<ArenaOpponent> BattleKind::OpponentIn(const BattleInstance&) const {
  return {};
}
