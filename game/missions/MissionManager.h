#pragma once

#include <set>

#include "game/profile/MissionInstance.h"

// The player's missions as the server last reported them, with their alerts until these are taken. Every load
// replaces the missions, so keep a mission's id and look it up again.
class MissionManager {
 public:
  static constexpr const char* ServerAchievementController = "MissionController";

  JSON_MEMBER_ENUM(MissionAlertStatus, None, Activated = 1, Collectable = 2, Failed = 4, FailureWarning = 8);

  struct MissionAlert {
    std::string missionProtoID;
    MissionAlertStatus alertCode = MissionAlertStatus::None;

    bool operator==(const MissionAlert&) const = default;
  };
  using Mission = std::shared_ptr<const MissionInstance>;

  explicit MissionManager(const ProtoDBManager& protoDB) : _protoDB(protoDB) {}
  void Load(const Json::Value& missions, const Json::Value& finished, bool isGDPRAccount);
  void ClearGDPRMission();
  void Teardown();

  const std::vector<Mission>& Missions() const { return _missions; }
  Mission GetMissionByProtoID(std::string_view protoId) const;  // null if the player has no such mission
  // How many missions can be collected; "" means all categories.
  int32_t GetNotificationCount(std::string_view category) const;

  const std::set<std::string, std::less<>>& CompletedMissions() const { return _completedMissions; }
  bool IsMissionCompleted(std::string_view protoId) const { return _completedMissions.contains(protoId); }
  bool IsMissionTierCompleted(int32_t tier) const;

  void HandleAlertJson(const Json::Value& alerts);
  std::vector<MissionAlert> GetAndClearAlerts() { return std::exchange(_alerts, {}); }

 private:
  const ProtoDBManager& _protoDB;
  std::vector<Mission> _missions;
  std::set<std::string, std::less<>> _completedMissions;
  std::vector<MissionAlert> _alerts;
};
