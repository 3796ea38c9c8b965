#pragma once

#include "game/profile/GameCondition.h"

class Profile;

// Tells the conditions of a battle what they need to know about the player.
class ProfileRecord final : public PlayerRecord {  // missions/ProfileRecord.cpp
 public:
  explicit ProfileRecord(Profile& profile) : _profile(profile) {}

  int32_t PlayerLevel() const override;
  bool IsBattleComplete(const std::string& battleId) const override;
  std::optional<MissionState> StateOfMission(const std::string& missionId) const override;

 private:
  Profile& _profile;
};
