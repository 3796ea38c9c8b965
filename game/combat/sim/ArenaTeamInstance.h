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
  // Why the character cannot fight; "" if it can. Such characters are left out, and so are duplicate ids.
  static std::string ObjectionTo(const CharacterInstance& character);

  const std::vector<std::shared_ptr<CombatantInstance>>& TeamMembers() const { return _teamMembers; }
  int32_t FactionID() const { return _factionID; }
  int32_t MemberCount() const { return static_cast<int32_t>(_teamMembers.size()); }
  CombatantInstance* GetRPGCombatantByID(std::string_view id) const;
  std::vector<std::string> GetCharacterIDList() const;
  // The keys are ids of combatants.
  Json::OrderedMap<std::shared_ptr<const CharacterInstance::CachedData>>
  GetCharacterInstanceCachedDataDictionary() const;
  Json::OrderedMap<int32_t> GetTeamHealth() const;

  // Everybody is dead or recalled, or ForceResign was called.
  bool HasResigned() const;
  void ForceResign() { _forceResign = true; }
  void SetController(CharacterControllerType controllerType);

  std::string ToString() const;

 private:
  std::vector<std::shared_ptr<CombatantInstance>> _teamMembers;
  int32_t _factionID;
  bool _forceResign = false;
};
