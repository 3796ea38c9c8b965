#include "game/profile/ProfileRecord.h"

#include "game/missions/MissionManager.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"

int32_t ProfileRecord::PlayerLevel() const {
  return _profile.ProfileData().Level;
}

bool ProfileRecord::IsBattleComplete(const std::string& battleId) const {
  return _profile.MapStateManager().IsBattleComplete(battleId);
}

// A collected mission is no longer among the player's missions.
std::optional<MissionState> ProfileRecord::StateOfMission(const std::string& missionId) const {
  const MissionManager& missions = _profile.MissionManager();
  if (const auto held = missions.GetMissionByProtoID(missionId)) return held->State;
  return missions.IsMissionCompleted(missionId) ? std::optional(MissionState::Finished) : std::nullopt;
}
