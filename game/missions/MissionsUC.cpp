#include "game/missions/MissionsUC.h"

#include "game/analytics/TrackingManager.h"
#include "game/battle/results/RewardsV2UIController.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/App.h"
#include "game/common/HelpersTexts.h"
#include "game/common/Managed.h"
#include "game/common/RewardsManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattleRewardsPrototype.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmState.h"
#include "game/missions/MissionInfoHub.h"
#include "game/missions/MissionsHub.h"
#include "game/profile/Profile.h"
#include "game/system/notifications/OstrelLocalNotificationQueue.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/Screens.h"

static const Managed<MissionsUC> managed({.setUp = &MissionsUC::Setup, .tearDown = &MissionsUC::Teardown});

MissionsUC& OstrelApp::GetMissionsController() const {
  return managed.Of(*this);
}

namespace {

const SkyholmDoor door("missions", SkyholmDoor::AlsoByLink, [](const URLHandler::Arguments& query) {
  App().GetEventManager().QueueEvent(MissionsUC::ShowMissionsEventName, URLHandler::FirstValue(query, "tab"));
});

}  // namespace

void MissionsUC::Setup(OstrelApp& app) {
  _app = &app;
  EventManager& events = app.GetEventManager();
  _heard.OnAny(events, {ShowMissionsEventName.name}, {this, &MissionsUC::ShowMissions});
  _heard.On(events, HideMissionsEventName, {this, [] { Screens::Leave(MissionsHub::UIKey); }});
  _heard.On(events, MissionCollectEventName, {this, &MissionsUC::Collect});
  _heard.On(events, MissionGetMoreInfoEventName, {this, &MissionsUC::ShowInfo});
  const auto tell = [this] {
    _app->GetEventManager().QueueEvent(DailyMissionTimerEventName, GetDailyMissionTimeLeft());
  };
  _dailyMissionTimerUpdateTask = app.AddTask({this, tell}, 1, true);
}

void MissionsUC::Teardown() {
  _heard.End();
  if (const Ref<OstrelApp> app = std::exchange(_app, nullptr))
    app->CancelTask(std::exchange(_dailyMissionTimerUpdateTask, -1));
}

// The list may be out of date. If the mission has ended since then, the list is drawn again.
void MissionsUC::ShowInfo(const std::string& missionProtoID) {
  if (!_app->GetProfile().MissionManager().GetMissionByProtoID(missionProtoID)) {
    _app->GetEventManager().QueueEvent(UpdateMissionsEventName);
    return;
  }
  _app->GetUIManager().Show(MissionInfoHub::UIKey, missionProtoID,
                            static_cast<int32_t>(UIGroupStack::ShowFlag::Overlay),
                            UILayerEnums::DefaultPopupLayer);
}

void MissionsUC::ShowMissions(const IEvent& event) {
  const Ref<SkyholmState> hub = SkyholmState::Current();
  if (!hub) return;
  TrackingManager::Current().TrackUINavigationEntered("game", "missions");
  if (const std::string* tab = event.Read(ShowMissionsEventName)) lastTab = *tab;  // if it is open already
  hub->GoToUI(MissionsHub::UIKey, event.GetData(), true);
}

// --- collecting rewards

// Draws the screen again in any case, because the button that was tapped works only once.
void MissionsUC::Collect(const std::string& missionProtoID) {
  const Profile::OnReply collected(this, [this, missionProtoID](const Json::Value& rewards) {
    OnMissionsUpdated(missionProtoID, rewards);
  });
  const auto redraw = [this] { _app->GetEventManager().QueueEvent(UpdateMissionsEventName); };
  const Profile::OnReply failed(this, [this, redraw, missionProtoID](const Json::Value& reason) {
    redraw();
    const auto tryAgain = [this, missionProtoID] { Collect(missionProtoID); };
    WhenRefused::Say({this, tryAgain}).Run(reason, _app->GetProfile().Services());
  });
  if (!_app->GetProfile().PerformCollectMission(missionProtoID, collected, failed)) redraw();
}

void MissionsUC::OnMissionsUpdated(const std::string& missionProtoID, const Json::Value& result) {
  std::vector<Reward> rewards;
  for (const Json::Value reward : result.Elements()) rewards.push_back(ParseMissionReward(reward));
  const auto design = _app->GetProtoDB().GetPrototype<MissionPrototype>(missionProtoID);
  if (!rewards.empty()) {
    const auto onClose = [this] {
      if (!_app) return;  // the game itself has closed it, for a restart
      // The tutorial goes on only when all rewards have been collected.
      const bool hasMore = std::ranges::any_of(
          std::array{"Daily", "Story", "Achievement"},
          [this](std::string_view category) { return HasACompletedMissionInCategory(category); });
      if (!hasMore) _app->GetFTUEManager().TriggerEvent("ZelbruntGoUnlock");
      _app->GetProfile().PerformPlayerLevelUp();
    };
    RewardsV2UIController::ShowFromRewards(std::move(rewards), RewardsFlowType::Mission,
                                           "tf_missions_completed", design ? design->Name : TextId(),
                                           {this, onClose});
  }
  // When no reward is left, the device need not remind the player.
  if (_app->GetProfile().MissionManager().GetNotificationCount("") == 0)
    _app->GetLocalNofitQueue().RemoveLocalLocalNotifsForEventTrigger(
        OstrelLocalNotificationQueue::NotificationMissionsCollectable);
  _app->GetEventManager().QueueEvent(UpdateMissionsEventName);
  _app->GetEventManager().QueueEvent(DailyMissionCollectedName, design);
}

Reward MissionsUC::ParseMissionReward(const Json::Value& reward) {
  return {.ID = reward["ID"].Text(),
          .Type = reward["Type"].Text(),
          .Amount = reward["Amount"].AsInt(),
          .Rank = reward["Rank"].AsInt()};
}

// --- for the screens

int64_t MissionsUC::GetDailyMissionTimeLeft() const {
  return Helpers::GetEndOfDayTimeLeft(*_app);
}

std::string MissionsUC::DailyTimeLeftText() const {
  const std::string time = Helpers::PrettyPrintTimeString(GetDailyMissionTimeLeft(), true, true, true, true);
  return _app->GetLocalizationManager().T("tf_missions_daily_time_left_pattern", {{"time", time}});
}

MissionsUC::Missions MissionsUC::GetMissions(std::string_view category) const {
  Missions missions = _app->GetProfile().MissionManager().Missions();
  std::erase_if(missions, [&](const MissionManager::Mission& mission) {
    const auto design = mission->GetPrototype(_app->GetProtoDB());
    return !design || design->Category != category;
  });
  return missions;
}

bool MissionsUC::HasACompletedMissionInCategory(std::string_view category) const {
  return std::ranges::any_of(GetMissions(category), [&](const MissionManager::Mission& mission) {
    const auto [current, total] = mission->GetTotalGoalProgress(_app->GetProtoDB());
    return current >= total;
  });
}

std::vector<Reward> MissionsUC::GetRewardsForMission(std::string_view missionProtoID) const {
  const auto design = _app->GetProtoDB().GetPrototype<MissionPrototype>(missionProtoID);
  const auto summary =
      design ? _app->GetRewardsManager().GetRewardSummary(design->RewardsSummaryProtoID) : nullptr;
  if (!summary) return {};
  std::vector<Reward> rewards;
  for (size_t i = 0; i < summary->RewardIDs.size(); ++i) {
    if (summary->RewardIDs[i].empty()) continue;
    rewards.push_back(
        {.ID = summary->RewardIDs[i], .Type = summary->RewardTypes[i], .Amount = summary->RewardAmounts[i]});
  }
  if (design->PlayerXP > 0)
    rewards.push_back(
        {.ID = "proto_currency_xp", .Type = Reward::RewardCurrency, .Amount = design->PlayerXP});
  return rewards;
}
