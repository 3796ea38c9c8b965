#pragma once

#include "game/combat/sim/ArenaTeamInstance.h"
#include "game/combat/sim/SpeedInstance.h"

class EncounterLayoutData;

struct CombatBeginEncounterData {
  int32_t EncounterIndex = 0;
  int32_t TotalEncounters = 0;
  Json::OrderedMap<int32_t> AttackingCharacterPositions;  // by combatant id
  Json::OrderedMap<int32_t> DefendingCharacterPositions;
};

// One wave: the attackers against its defenders.
class EncounterInstance {
 public:
  EncounterInstance(BattleModel& battle, ArenaTeamInstance& defenders);

  // Tells the view where everybody stands. The view answers when it has shown them get there.
  void ConstructAndSendBeginEncounter(const EncounterLayoutData& layout, int32_t encounterIndex,
                                      int32_t totalEncounters) const;
  Json::OrderedMap<int32_t> GetAttackingCharacterPositions() const;

  // True if nothing but the turn meters has changed.
  bool Update() { return !EncounterComplete() && _speedInstance.Update(); }
  bool EncounterComplete() const;
  void PassDecisionToController(std::string_view abilityID, std::string_view priorityTargetID) {
    _speedInstance.PassDecisionToController(abilityID, priorityTargetID);
  }

  ArenaTeamInstance& Defenders() { return _defenders; }
  SpeedInstance& Meter() { return _speedInstance; }

 private:
  void WarnOfMissingMatchups() const;

  BattleModel& _battle;
  ArenaTeamInstance& _defenders;
  SpeedInstance _speedInstance;
};
