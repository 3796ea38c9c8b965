#pragma once

#include "game/profile/GameCondition.h"

class Profile;

// What the conditions of a battle ask about the player, answered from the profile.
class ProfileRecord final : public PlayerRecord {  // missions/ProfileRecord.cpp
 public:
  explicit ProfileRecord(Profile& profile) : _profile(profile) {}

  int32_t PlayerLevel() const override;
  bool IsBattleComplete(const std::string& battleId) const override;
  std::optional<MissionState> StateOfMission(const std::string& missionId) const override;

 private:
  Profile& _profile;
};
