#include "game/battle/BattleKind.h"

#include "game/combat/sim/BattleInstance.h"

std::string BattleKind::SpecialConditionsOf(const BattleInstance& battle) const {
  return battle.ScriptedBattle;
}
