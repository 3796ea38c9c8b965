#include "game/analytics/TrackingManager.h"
#include "game/missions/MissionManager.h"
#include "game/profile/Profile.h"

bool Profile::PerformCollectMission(const std::string& missionId, OnReply success, OnReply failure) {
  const ::MissionManager::Mission mission = MissionManager().GetMissionByProtoID(missionId);
  if (!mission || mission->State != MissionInstance::MissionState::Collectable) return false;
  TrackingManager::Current().TrackMissionCompletedRewardsCollected(*mission);
  SendProfileTransaction(::MissionManager::ServerAchievementController, "CollectMission",
                         Json::Value::Object({{"id", missionId}}), std::move(success), std::move(failure),
                         true);
  return true;
}
