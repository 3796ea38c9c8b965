#include "game/battle/BattleKind.h"

#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleInstance.h"

namespace {

constexpr const char* ofTheRoad = "Battle";

std::map<std::string_view, const BattleKind*>& Kinds() {
  static std::map<std::string_view, const BattleKind*> kinds;
  return kinds;
}

}  // namespace

BattleKind::BattleKind(std::string_view name) {
  Kinds().emplace(name, this);
}

const BattleKind& BattleKind::Named(const std::string& name) {
  const auto kind = Kinds().find(name.empty() ? ofTheRoad : name);
  if (kind != Kinds().end()) return *kind->second;
  LoggingManager::LogError("The server has started a \"" + name + "\", and no BattleKind has that name");
  return *Kinds().at(ofTheRoad);
}

std::string BattleKind::SpecialConditionsOf(const BattleInstance& battle) const {
  return battle.ScriptedBattle;
}

std::optional<ArenaOpponent> BattleKind::OpponentIn(const BattleInstance&) const {
  return {};
}
