#include "game/alliance/AllianceMissionController.h"

#include "game/alliance/AllianceController.h"
#include "game/alliance/AllianceScreens.h"
#include "game/alliance/chat/ChatController.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/profile/Profile.h"
#include "game/profile/SkyholmInfo.h"
#include "game/ui/kit/rewards/RewardsPopupHub.h"

static const Managed<AllianceMissionController> managed({.madeAnew = true,
                                                         .setUp = &AllianceMissionController::Setup,
                                                         .tearDown = &AllianceMissionController::Teardown});

AllianceMissionController& OstrelApp::GetAllianceMissionController() const {
  return managed.Of(*this);
}

using namespace AllianceScreens;

namespace {

constexpr const char* missions = "AllianceMissionController";
constexpr const char* leaderboard = "AllianceLeaderboardController";

}  // namespace

void AllianceMissionController::Setup(OstrelApp& app) {
  _heard.On(app.GetEventManager(), SkyholmInfo::Received, {this, &AllianceMissionController::OnSkyholmInfo});
  const auto tell = [this] {
    App().GetEventManager().QueueEvent(AllianceMissionTimerEventName, GetMissionTimeLeft());
  };
  _updateTask = app.AddTask({this, tell}, 1, true);
}

void AllianceMissionController::Teardown() {
  App().CancelTask(std::exchange(_updateTask, -1));
  _missionEnds.Cancel();
}

void AllianceMissionController::OnSkyholmInfo(const SkyholmInfo& info) {
  const Json::Value badging = info.reply["badging"];
  if (badging["InAlliance"].AsBoolean()) OnRequestAllianceMissionInfo(badging);
}

// --- requests

void AllianceMissionController::Send(const char* controller, const char* action, const Json::Value& body,
                                     const OnReply& success, bool blocking, const Action<>& failed) {
  const Action<> askAgain(this, [=, this] { Send(controller, action, body, success, blocking, {}); });
  const auto refused = [failed, blocking, askAgain](const Json::Value& reply) {
    // A request that does not block was not started by a tap, and must not disturb a battle with a pop-up.
    // Without `failed`, the player can try again, because a tab would stay empty otherwise.
    if (blocking) RequestFailed(reply["error"].Text(), failed ? Action<>() : askAgain);
    failed();
  };
  App().GetProfile().SendProfileTransaction(controller, action, body, success, {this, refused}, blocking);
}

void AllianceMissionController::RequestAllianceMissionInfo(bool blocking) {
  Send(missions, "GetMissionInfo", {}, {this, &AllianceMissionController::OnRequestAllianceMissionInfo},
       blocking);
}

void AllianceMissionController::RequestAllianceMissionContributorInfo(bool blocking) {
  const auto replied = [this](const Json::Value& result) {
    _contributors = AllianceContributorsInfo(result);
    App().GetEventManager().TriggerEvent(AllianceContributorsRefreshName);
  };
  Send(missions, "GetLeaderboardInfo", {}, {this, replied}, blocking);
}

void AllianceMissionController::RequestAllianceLeaderboardInfo(bool blocking) {
  Send(leaderboard, "GetLeaderboardInfo", {},
       {this, &AllianceMissionController::OnRequestAllianceLeaderboardInfo}, blocking);
}

void AllianceMissionController::RequestCollectMissionRewards(int32_t missionGoalIndex) {
  std::vector<Reward> rewards;
  if (_missionInfo && _missionInfo->IndividualGoal) rewards = _missionInfo->IndividualGoal->Rewards;
  const auto collected = [this, missionGoalIndex, rewards](const Json::Value&) {
    if (_missionInfo && _missionInfo->IndividualGoal) {
      const AllianceMissionGoalInfo& goal = *_missionInfo->IndividualGoal;
      TrackingManager::Current().TrackAllianceMissionGoalCompletedRewardsCollected(
          {.missionId = _missionInfo->Id,
           .missionName = _missionInfo->Name,
           .secondsRemaining = GetMissionTimeLeft(),
           .goalIndex = goal.Index,
           .progressCount = goal.ProgressCount,
           .targetCount = goal.TargetCount});
    }
    // Opened from here, so that players see it even if they have left the screen.
    RewardsPopupHub::ShowFromRewards(rewards, RewardsFlowType::Mission, "tf_alliance_goal_collect_title",
                                     "tf_alliance_goal_collect_header");
    App().GetEventManager().TriggerEvent(AllianceMissionCollectedName, missionGoalIndex);
  };
  const auto failed = [this] {
    App().GetEventManager().TriggerEvent(AllianceMissionCollectFailedName);
    Refresh();  // what the screen offers is out of date
  };
  const Json::Value body = Json::Value::Object(
      {{"GoalIndexToCollect", missionGoalIndex}, {"MissionId", _missionInfo ? _missionInfo->Id : ""}});
  Send(missions, "CollectMissionGoalReward", body, {this, collected}, true, {this, failed});
}

// If this request is lost, it is sent again the next time the player looks at the mission.
void AllianceMissionController::RequestMarkSeenAllianceMission() {
  const auto replied = [this](const Json::Value& result) {
    if (!result["success"].AsBoolean())
      return LoggingManager::LogWarning("Error processing alliance missions");
    if (_missionInfo) _missionInfo->HasSeenNewMission = true;
  };
  App().GetProfile().SendProfileTransaction(missions, "MarkSeenNewMission", {}, {this, replied},
                                            {this, replied}, false);
}

// --- replies

void AllianceMissionController::OnRequestAllianceMissionInfo(const Json::Value& result) {
  _missionInfo = AllianceMissionInfo(result);
  App().GetEventManager().TriggerEvent(AllianceMissionsRefreshName);
  App().GetEventManager().TriggerEvent(ChatController::AllianceMissionReceivedRanksEvent,
                                       result["memberList"]);
  const int64_t end = GetMissionChange();
  end > 0 ? _missionEnds.Ask(end, {this, &AllianceMissionController::Refresh}) : _missionEnds.Cancel();
}

// This runs without a tap, so it must not block the player's input.
void AllianceMissionController::Refresh() {
  if (!App().GetAllianceController().GetAllianceCacheProfile().IsInAlliance()) return _missionEnds.Cancel();
  RequestAllianceMissionInfo(false);
  RequestAllianceMissionContributorInfo(false);
}

void AllianceMissionController::OnRequestAllianceLeaderboardInfo(const Json::Value& result) {
  const AllianceScoreRank mine{result["allianceScore"].AsInt(), result["allianceRank"].AsInt()};
  _topLeaderboardEndTime = result["endTime"].AsLong();
  RewardTiers tiers;
  for (const Json::Value tier : result["leaderboardRewards"].Elements())
    tiers.push_back({AllianceRewardsOf(tier["Rewards"]), tier["Title"].Text()});
  Ranking ranking;
  for (const Json::Value row : result["alliancesRanking"].Elements()) {
    ranking.push_back({.AllianceName = row["Name"].Text(),
                       .AllianceEmblem = AllianceEmblemData(row["Emblem"]),
                       .AllianceRank = row["Rank"].AsInt(),
                       .LeaderboardPoints = row["Score"].AsInt(),
                       .IsYourAlliance = row["Rank"].AsInt() == mine.AllianceRank});
  }
  EventManager& events = App().GetEventManager();
  events.QueueEvent(AllianceTopRankRefreshName, mine);
  events.QueueEvent(AllianceTopRewardsRefreshName, std::move(tiers));
  events.QueueEvent(AllianceTopRefreshName, std::move(ranking));
}

// --- present state

int64_t AllianceMissionController::GetMissionChange() const {
  if (!_missionInfo) return 0;
  return _missionInfo->EndTime > 0 ? _missionInfo->EndTime : _missionInfo->NextStartTime;
}

int64_t AllianceMissionController::GetMissionTimeLeft() const {
  return std::max<int64_t>(GetMissionChange() - ServerTime::Now, 0);
}

int64_t AllianceMissionController::GetCurrentAllianceLeaderboardTimeLeft() const {
  return _topLeaderboardEndTime - ServerTime::Now;
}

bool AllianceMissionController::HasUnclaimedGoal() const {
  if (!_missionInfo || !_missionInfo->IndividualGoal) return false;
  const AllianceMissionGoalInfo& goal = *_missionInfo->IndividualGoal;
  return goal.IsReached() && !_missionInfo->IsGoalClaimed(goal.Index);
}

bool AllianceMissionController::HasSeenNewMissions() const {
  return !_missionInfo || _missionInfo->Name.empty() || _missionInfo->HasSeenNewMission;
}

bool AllianceMissionController::IsRequired(const std::string& heroPrototype, CampaignType battle,
                                           bool isHeroic) const {
  return _missionInfo && App().GetAllianceController().GetAllianceCacheProfile().IsInAlliance() &&
         std::ranges::count(_missionInfo->RequiredCharacters, heroPrototype) > 0 &&
         MeetsAllianceMissionBattleTypeRequirement(battle, _missionInfo->Type) &&
         (isHeroic || _missionInfo->Type != AllianceMissionBattleType::PvE);
}

bool AllianceMissionController::MeetsAllianceMissionBattleTypeRequirement(
    CampaignType campaignType, AllianceMissionBattleType battleType) {
  if (battleType == AllianceMissionBattleType::None) return true;
  switch (campaignType) {
    case CampaignType::Normal:
      return battleType == AllianceMissionBattleType::PvE;
    case CampaignType::PvP:
      return battleType == AllianceMissionBattleType::PvP;
    case CampaignType::LiveEvent:
      return battleType == AllianceMissionBattleType::LiveEvent;
    case CampaignType::SurvivalMode:
      return false;
  }
  LoggingManager::LogWarning("Invalid campaignType for VersusUIHub: " +
                             std::to_string(static_cast<int32_t>(campaignType)));
  return false;
}
