#pragma once

#include "game/cellar/Listening.h"
#include "game/data/records/Reward.h"
#include "game/missions/MissionManager.h"

class OstrelApp;

// The controller of the missions: it opens their screens, collects what they pay, tells every second how long
// the day still is, and answers what the screens ask.
class MissionsUC : public Tracked {
 public:
  static constexpr const char* HasSeenDailyExplanationFlag = "HasSeenDailiesExplained";  // an option

  // With the name of a tab, or with nothing.
  static constexpr EventName<std::string> ShowMissionsEventName{"ShowMissions"};
  static constexpr EventName<> HideMissionsEventName{"CloseMissions"};
  static constexpr EventName<> UpdateMissionsEventName{"UpdateMissions"};
  static constexpr EventName<std::string> MissionCollectEventName{"CollectMission"};
  static constexpr EventName<std::string> MissionGetMoreInfoEventName{"MissionGetMoreInfo"};
  static constexpr EventName<int64_t> DailyMissionTimerEventName{"DailyMissionsTimerUpdate"};  // seconds left
  static constexpr EventName<std::shared_ptr<const MissionPrototype>> DailyMissionCollectedName{
      "DailyMissionCollected"};

  using Missions = std::vector<MissionManager::Mission>;

  std::string lastTab;  // who comes back to the screen finds it again

  void Setup(OstrelApp& app);
  void Teardown();

  int64_t GetDailyMissionTimeLeft() const;  // they begin anew at midnight, UTC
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
