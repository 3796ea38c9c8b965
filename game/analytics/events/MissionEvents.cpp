// The player's own missions, and those of the alliance.
#include "game/analytics/events/TrackedEvent.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/KnownIds.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/profile/MissionInstance.h"

namespace {

using Text = TrackingManager::Text;

// If the design does not contain the mission, the event is sent without these values.
TrackedEvent& AddDesign(TrackedEvent& event, Text protoId, const ProtoDBManager& protoDB) {
  const auto design = protoDB.GetPrototype<MissionPrototype>(protoId);
  if (!design) return event;
  const Json::Value record =
      Json::Value::Object({{"Name", design->Name},
                           {"CompletedBattleID", design->CompletedBattleID},
                           {"IncompleteBattleID", design->IncompleteBattleID},
                           {"CompletedMissionCount", int32_t{design->CompletedMissionCount}},
                           {"CompletedMissionProtoID", design->CompletedMissionProtoID}});
  return event.With({{"MissionPrototype", record}});
}

// The event's words must contain the mission's status and its id.
TrackedEvent& PublishMission(TrackedEvent& event) {
  return event.Publish(
      "mission",
      {{"mission_status", event.words.n}, {"player_level", event.level}, {"mission_name", event.words.st2}});
}

void TrackAlert(TrackingManager& tracking, const ProtoDBManager& protoDB, const char* status, Text protoId,
                TrackedEvent::Members members = {}) {
  TrackedEvent event(tracking, {status, TrackingManager::st1Economy, protoId});
  PublishMission(AddDesign(event.With(members), protoId, protoDB)).Send();
}

}  // namespace

void TrackingManager::TrackMissionStart(const MissionInstance& mission) {
  if (_app) TrackAlert(*this, _app->GetProtoDB(), "quest_start", mission.ProtoID);
}

void TrackingManager::TrackMissionCompleted(const MissionInstance& mission) {
  if (!_app) return;
  const ProtoDBManager& protoDB = _app->GetProtoDB();
  TrackAlert(*this, protoDB, "quest_completed", mission.ProtoID,
             {{"seconds_remaining", mission.GetSecondsRemaining(protoDB)}});
}

void TrackingManager::TrackMissionFailed(Text protoId) {
  if (_app) TrackAlert(*this, _app->GetProtoDB(), "quest_failed", protoId);
}

void TrackingManager::TrackMissionCompletedRewardsCollected(const MissionInstance& mission) {
  if (!_app) return;
  TrackedEvent event(*this, {"mission_complete", "GM", "mission", mission.ProtoID});
  event.With({{"seconds_remaining", mission.GetSecondsRemaining(_app->GetProtoDB())}});
  AddDesign(event, mission.ProtoID, _app->GetProtoDB()).Send();
  if (mission.ProtoID == KnownIds::Current().allDailiesMission)
    event.Attribute(UAConstants::AdjustDailyMissionCompletionCollection);
}

void TrackingManager::TrackAllianceMissionGoalCompletedRewardsCollected(const AllianceGoal& goal) {
  TrackedEvent event(*this, {"alliance", st1Economy, goal.missionId});
  event.With({{"seconds_remaining", goal.secondsRemaining},
              {"mission_name", goal.missionName},
              {"personal_mission", "goal_" + std::to_string(goal.goalIndex + 1)},
              {"GoalIndex", goal.goalIndex},
              {"ProgressCount", goal.progressCount},
              {"TargetCount", goal.targetCount}});
  PublishMission(event).Send().Attribute(UAConstants::AdjustAllianceIndividualMissionCollection);
}

void TrackingManager::TrackQuestStart() {
  TrackedEvent(*this, {"quest_start", "GamePlay", "quest", "map/store section/character upgrade/"})
      .With({{"mapID_battle_ID", ""}, {"quest_item", ""}, {"quest_action", ""}, {"quest_value", ""}})
      .Send();
}
