#pragma once

#include "game/combat/sim/ArenaTeamInstance.h"
#include "game/combat/sim/SpeedInstance.h"

struct CombatBeginEncounterData {
  int32_t EncounterIndex = 0;
  int32_t TotalEncounters = 0;
  std::map<std::string, int32_t> AttackingCharacterPositions;  // by combatant id
  std::map<std::string, int32_t> DefendingCharacterPositions;
};

// One wave: the attackers against their present defenders.
class EncounterInstance {
 public:
  EncounterInstance(BattleModel& battle, ArenaTeamInstance& defenders)
      : _battle(battle), _defenders(defenders), _speedInstance(battle, defenders) {}

  // True if only the turn meters have moved on.
  bool Update() { return !EncounterComplete() && _speedInstance.Update(); }
  bool EncounterComplete() const { return _battle.Attackers()->HasResigned() || _defenders.HasResigned(); }

  ArenaTeamInstance& Defenders() { return _defenders; }
  SpeedInstance& Meter() { return _speedInstance; }

 private:
  BattleModel& _battle;
  ArenaTeamInstance& _defenders;
  SpeedInstance _speedInstance;
};
