#include "game/combat/sim/ArenaTeamInstance.h"

#include "game/app/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/data/config/GlobalConfigManager.h"

ArenaTeamInstance::ArenaTeamInstance(BattleModel& battle, const SuperteamInstance& superteam,
                                     const std::vector<std::shared_ptr<CharacterInstance>>& members,
                                     int32_t factionID, CharacterControllerType controllerType,
                                     const CharacterStatusMap& characterStatusData)
    : _factionID(factionID) {
  const GlobalConfigManager& config = battle.GlobalConfig();
  for (const std::shared_ptr<CharacterInstance>& character : members) {
    if (!character->GetPrototype()) {
      LoggingManager::LogError("There is no character " + character->ProtoID() + " to fight");
      continue;
    }
    const bool hasStatus = characterStatusData.contains(character->ID());
    _teamMembers.push_back(std::make_shared<CombatantInstance>(
        battle, *character, factionID, controllerType,
        superteam.GetRoleFlags(character->ID(), config.slotSignificanceTeamLeader), config.speedThreshold,
        hasStatus ? &characterStatusData.at(character->ID()) : nullptr));
  }
}

ArenaTeamInstance::~ArenaTeamInstance() {
  for (const auto& member : _teamMembers) member->Teardown();
}

CombatantInstance* ArenaTeamInstance::GetRPGCombatantByID(std::string_view id) const {
  const auto found =
      std::ranges::find_if(_teamMembers, [&](const auto& member) { return member->Id() == id; });
  return found == _teamMembers.end() ? nullptr : found->get();
}

bool ArenaTeamInstance::HasResigned() const {
  return _forceResign || std::ranges::all_of(_teamMembers, [](const auto& member) {
           return member->IsFullyDead() || member->IsRecalled();
         });
}

void ArenaTeamInstance::SetController(CharacterControllerType controllerType) {
  for (const auto& member : _teamMembers) member->SetController(controllerType);
}
