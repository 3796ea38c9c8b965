#include "game/combat/sim/ArenaTeamInstance.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/data/config/GlobalConfigManager.h"

ArenaTeamInstance::ArenaTeamInstance(BattleModel& battle, const SuperteamInstance& superteam,
                                     const std::vector<std::shared_ptr<CharacterInstance>>& members,
                                     int32_t factionID, CharacterControllerType controllerType,
                                     const CharacterStatusMap& characterStatusData)
    : _factionID(factionID) {
  const GlobalConfigManager& config = battle.GlobalConfig();
  for (const std::shared_ptr<CharacterInstance>& character : members) {
    if (const std::string objection = ObjectionTo(*character); !objection.empty()) {
      LoggingManager::LogError(objection);
      continue;
    }
    // Histories identify the targets by their ids alone.
    const ArenaTeamInstance* attackers = battle.Attackers();
    if (GetRPGCombatantByID(character->ID()) ||
        (attackers && attackers->GetRPGCombatantByID(character->ID()))) {
      LoggingManager::LogError("Somebody with the id " + character->ID() + " stands in the arena already");
      continue;
    }
    const bool hasStatus = characterStatusData.contains(character->ID());
    _teamMembers.push_back(std::make_shared<CombatantInstance>(
        battle, *character, factionID, controllerType,
        superteam.GetRoleFlags(character->ID(), config.slotSignificanceTeamLeader), config.speedThreshold,
        hasStatus ? &characterStatusData.at(character->ID()) : nullptr));
  }
}

std::string ArenaTeamInstance::ObjectionTo(const CharacterInstance& character) {
  if (!character.GetPrototype()) return "There is no character " + character.ProtoID() + " to fight";
  return character.MaxHP() < 1 ? "The character " + character.ProtoID() + " has no stats to fight with" : "";
}

ArenaTeamInstance::~ArenaTeamInstance() {
  for (const auto& member : _teamMembers) member->Teardown();
}

CombatantInstance* ArenaTeamInstance::GetRPGCombatantByID(std::string_view id) const {
  const auto found =
      std::ranges::find_if(_teamMembers, [&](const auto& member) { return member->Id() == id; });
  return found == _teamMembers.end() ? nullptr : found->get();
}

std::vector<std::string> ArenaTeamInstance::GetCharacterIDList() const {
  std::vector<std::string> ids;
  for (const auto& member : _teamMembers) ids.push_back(member->Id());
  return ids;
}

Json::OrderedMap<std::shared_ptr<const CharacterInstance::CachedData>>
ArenaTeamInstance::GetCharacterInstanceCachedDataDictionary() const {
  Json::OrderedMap<std::shared_ptr<const CharacterInstance::CachedData>> characters;
  for (const auto& member : _teamMembers) characters[member->Id()] = member->CharInstCache();
  return characters;
}

Json::OrderedMap<int32_t> ArenaTeamInstance::GetTeamHealth() const {
  Json::OrderedMap<int32_t> healths;
  for (const auto& member : _teamMembers) healths[member->Id()] = member->CurrentHealth();
  return healths;
}

bool ArenaTeamInstance::HasResigned() const {
  return _forceResign || std::ranges::all_of(_teamMembers, [](const auto& member) {
           return member->IsFullyDead() || member->IsRecalled();
         });
}

void ArenaTeamInstance::SetController(CharacterControllerType controllerType) {
  for (const auto& member : _teamMembers) member->SetController(controllerType);
}

std::string ArenaTeamInstance::ToString() const {
  std::string members;
  for (const auto& member : _teamMembers) members += member->ToString();
  return "[ArenaTeamInstance: TeamMembers=" + members +
         ", HasResigned=" + (HasResigned() ? "True" : "False") +
         ", MemberCount=" + std::to_string(MemberCount()) + ", FactionID=" + std::to_string(_factionID) + "]";
}
