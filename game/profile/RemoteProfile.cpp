#include "game/profile/RemoteProfile.h"

#include "game/combat/sim/BattleInstance.h"
#include "game/profile/SuperteamManager.h"

RemoteProfile::RemoteProfile(EventManager& events, const DesignData& design)
    : _profileData(events),
      _characterManager(design),
      _superteamManager(std::make_unique<::SuperteamManager>(_characterManager)) {}

RemoteProfile::~RemoteProfile() = default;

void RemoteProfile::Load(const Json::Value& reply, const std::string& userId) {
  _id = userId;
  const Json::Value data = reply["ProfileData"];
  _profileData.Load(data);
  _characterManager.Load(reply["CharacterData"]);
  _superteamManager->Load(reply["SuperteamData"]);
  _arenaRank = reply["PvPMatchData"]["rank"].AsInt();
  _profileData.SetVictoryPoints(data["Currencies"][Currency::VictoryPoints].AsLong());
}

void RemoteProfile::Load(const BattleInstance& battle, int64_t trophies, int32_t arenaRank,
                         const std::string& userId) {
  const Json::Value heroes = Json::Value::Array();
  for (const auto& hero : battle.DefenderCharacterData) heroes.Append(hero->Save());
  const Json::Value data =
      Json::Value::Object({{"Name", battle.DefenderUserName},
                           {"Level", battle.DefenderLevel},
                           {"Currencies", Json::Value::Object({{Currency::VictoryPoints, trophies}})}});
  const Json::Value teams = Json::Value::Array();
  teams.Append(battle.DefenderSuperteamData.Save());
  Load(Json::Value::Object({{"ProfileData", data},
                            {"CharacterData", Json::Value::Object({{"OwnedCharacters", heroes}})},
                            {"SuperteamData", Json::Value::Object({{"Teams", teams}})},
                            {"PvPMatchData", Json::Value::Object({{"rank", arenaRank}})}}),
       userId);
}
