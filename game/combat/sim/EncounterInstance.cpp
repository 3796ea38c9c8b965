#include "game/combat/sim/EncounterInstance.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/EncounterLayoutData.h"

EncounterInstance::EncounterInstance(BattleModel& battle, ArenaTeamInstance& defenders)
    : _battle(battle), _defenders(defenders), _speedInstance(battle, defenders) {
  WarnOfMissingMatchups();
}

// Warns once per wave, not with every blow.
void EncounterInstance::WarnOfMissingMatchups() const {
  for (const auto& attacker : _battle.Attackers()->TeamMembers()) {
    for (const auto& defender : _defenders.TeamMembers()) {
      if (CombatUtils::FindMatchup(*attacker, *defender) && CombatUtils::FindMatchup(*defender, *attacker))
        continue;
      return LoggingManager::LogWarning("\"attackMatchups\" does not say how " + attacker->ProtoId() +
                                        " and " + defender->ProtoId() + " fare against each other");
    }
  }
}

void EncounterInstance::ConstructAndSendBeginEncounter(const EncounterLayoutData& layout,
                                                       int32_t encounterIndex,
                                                       int32_t totalEncounters) const {
  CombatBeginEncounterData begin{encounterIndex, totalEncounters, GetAttackingCharacterPositions()};
  for (const EncounterCharacterSlotMapping& slot : layout.Defenders) {
    if (_defenders.GetRPGCombatantByID(slot.CharacterID) &&
        !begin.DefendingCharacterPositions.contains(slot.CharacterID))
      begin.DefendingCharacterPositions[slot.CharacterID] = slot.SlotID;
  }
  _battle.Events().TriggerEvent(BattleWords::CombatBeginEncounterEvent, std::move(begin));
}

Json::OrderedMap<int32_t> EncounterInstance::GetAttackingCharacterPositions() const {
  Json::OrderedMap<int32_t> positions;
  int32_t position = 0;
  for (const auto& attacker : _battle.Attackers()->TeamMembers()) positions[attacker->Id()] = position++;
  return positions;
}

bool EncounterInstance::EncounterComplete() const {
  return _battle.Attackers()->HasResigned() || _defenders.HasResigned();
}
