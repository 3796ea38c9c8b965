#pragma once

#include "game/cellar/Listening.h"
#include "game/data/records/Reward.h"
#include "game/missions/MissionManager.h"

class OstrelApp;

// The controller of the missions. It opens their screens, collects the rewards, announces every second how
// much is left of the day, and answers questions of the screens.
class MissionsUC : public Tracked {
 public:
  static constexpr const char* HasSeenDailyExplanationFlag = "HasSeenDailiesExplained";  // name of an option

  // With the name of a tab, or empty.
  static constexpr EventName<std::string> ShowMissionsEventName{"ShowMissions"};
  static constexpr EventName<> HideMissionsEventName{"CloseMissions"};
  static constexpr EventName<> UpdateMissionsEventName{"UpdateMissions"};
  static constexpr EventName<std::string> MissionCollectEventName{"CollectMission"};
  static constexpr EventName<std::string> MissionGetMoreInfoEventName{"MissionGetMoreInfo"};
  static constexpr EventName<int64_t> DailyMissionTimerEventName{"DailyMissionsTimerUpdate"};  // seconds left
  static constexpr EventName<std::shared_ptr<const MissionPrototype>> DailyMissionCollectedName{
      "DailyMissionCollected"};

  using Missions = std::vector<MissionManager::Mission>;

  std::string lastTab;  // opened again when the player comes back to the screen

  void Setup(OstrelApp& app);
  void Teardown();

  int64_t GetDailyMissionTimeLeft() const;  // new ones start at midnight, UTC
  std::string DailyTimeLeftText() const;
  Missions GetMissions(std::string_view category) const;
  bool HasACompletedMissionInCategory(std::string_view category) const;
  std::vector<Reward> GetRewardsForMission(std::string_view missionProtoID) const;
  static Reward ParseMissionReward(const Json::Value& reward);

 private:
  void ShowMissions(const IEvent& event);
  void ShowInfo(const std::string& missionProtoID);
  void Collect(const std::string& missionProtoID);
  void OnMissionsUpdated(const std::string& missionProtoID, const Json::Value& rewards);

  Ref<OstrelApp> _app;  // between Setup and Teardown
  int32_t _dailyMissionTimerUpdateTask = -1;
  Listening _heard;
};
