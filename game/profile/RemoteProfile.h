#pragma once

#include "game/profile/CharacterManager.h"
#include "game/profile/IProfile.h"
#include "game/profile/ProfileData.h"

class BattleInstance;

// Another player, for as long as this player looks at their heroes.
class RemoteProfile final : public IProfile {
 public:
  RemoteProfile(EventManager& events, const DesignData& design);
  ~RemoteProfile() override;
  void Load(const Json::Value& reply, const std::string& userId);
  // For the defender of a battle that the player can choose. The battle already contains the data.
  void Load(const BattleInstance& battle, int64_t trophies, int32_t arenaRank, const std::string& userId);

  const std::string& GetID() const override { return _id; }
  ::ProfileData& ProfileData() override { return _profileData; }
  ::CharacterManager& CharacterManager() override { return _characterManager; }
  ::SuperteamManager& SuperteamManager() override { return *_superteamManager; }
  int32_t GetArenaRank() const { return _arenaRank; }
  bool CanAfford(const std::vector<Currency>&) const override { return false; }

 private:
  std::string _id;
  int32_t _arenaRank = 0;
  ::ProfileData _profileData;
  ::CharacterManager _characterManager;
  const std::unique_ptr<::SuperteamManager> _superteamManager;
};
