#pragma once

#include "game/combat/sim/CharacterStatusData.h"
#include "game/combat/sim/CombatantInstance.h"

// One side of a battle.
class ArenaTeamInstance {
 public:
  ArenaTeamInstance(BattleModel& battle, const SuperteamInstance& superteam,
                    const std::vector<std::shared_ptr<CharacterInstance>>& members, int32_t factionID,
                    CharacterControllerType controllerType, const CharacterStatusMap& characterStatusData);
  ~ArenaTeamInstance();

  const std::vector<std::shared_ptr<CombatantInstance>>& TeamMembers() const { return _teamMembers; }
  int32_t FactionID() const { return _factionID; }
  CombatantInstance* GetRPGCombatantByID(std::string_view id) const;

  // Everybody is dead or recalled, or the side was made to give up.
  bool HasResigned() const;
  void ForceResign() { _forceResign = true; }
  void SetController(CharacterControllerType controllerType);

 private:
  std::vector<std::shared_ptr<CombatantInstance>> _teamMembers;
  int32_t _factionID;
  bool _forceResign = false;
};
