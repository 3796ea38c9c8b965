#include "game/missions/MissionManager.h"

#include "game/analytics/TrackingManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/KnownIds.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/missions/MissionsUC.h"
#include "game/profile/ProfilePart.h"
#include "game/system/notifications/OstrelLocalNotificationQueue.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "json/Converter.h"

static const ProfilePart<MissionManager> part(
    {.make =
         [](Profile& profile) { return std::make_unique<MissionManager>(profile.Services().design.protoDB); },
     .load =
         [](MissionManager& missions, Profile& profile, const Json::Value& user) {
           missions.Load(user["MissionData"], user["MissionDataFinished"], profile.IsGDPRAccont());
         },
     .hear = [](MissionManager& missions,
                const Json::Value& reply) { missions.HandleAlertJson(reply["missionAlerts"]); },
     .tearDown = &MissionManager::Teardown});

MissionManager& Profile::MissionManager() {
  return part.Of(*this);
}

namespace {

using Notifications = OstrelLocalNotificationQueue;

void AnnounceTheEndOf(const MissionInstance& mission, const ProtoDBManager& protoDB) {
  const int64_t left = mission.GetSecondsRemaining(protoDB);
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (app && left > 0)
    app->GetLocalNofitQueue().AddLocalNotifsForEventTrigger(Notifications::NotificationMissionsExpire, left);
}

// The event is queued, so the tutorial gets it only when the whole player has been loaded.
void TellTutorialOf(const MissionInstance& mission) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (app && mission.ProtoID == KnownIds::Current().storyMission &&
      mission.State == MissionInstance::MissionState::Collectable)
    app->GetEventManager().QueueEvent(FTUEManager::TriggerFTUEEventName,
                                      FTUESeenFlags::FTUEExtraZelbruntStarted);
}

}  // namespace

void MissionManager::Load(const Json::Value& missions, const Json::Value& finished, bool isGDPRAccount) {
  if (missions.IsNull()) return;
  _missions.clear();
  for (const auto& [protoId, record] : missions.Members()) {
    const auto design = _protoDB.GetPrototype<MissionPrototype>(protoId);
    if (!design || design->IsEnabled != 1) continue;
    const auto mission = std::make_shared<MissionInstance>();
    mission->Load(std::string(protoId), record);
    TellTutorialOf(*mission);
    if (protoId != KnownIds::Current().consentMission || isGDPRAccount) _missions.push_back(mission);
  }

  _completedMissions.clear();
  for (const auto& [protoId, record] : finished.Members()) {
    if (_protoDB.GetPrototype<MissionPrototype>(protoId)) _completedMissions.emplace(protoId);
  }
}

void MissionManager::ClearGDPRMission() {
  std::erase(_missions, GetMissionByProtoID(KnownIds::Current().consentMission));
}

void MissionManager::Teardown() {
  _missions.clear();
  _completedMissions.clear();
  _alerts.clear();
}

MissionManager::Mission MissionManager::GetMissionByProtoID(std::string_view protoId) const {
  const auto found = std::ranges::find_if(
      _missions, [protoId](const Mission& mission) { return mission->ProtoID == protoId; });
  return found == _missions.end() ? nullptr : *found;
}

int32_t MissionManager::GetNotificationCount(std::string_view category) const {
  return static_cast<int32_t>(std::ranges::count_if(_missions, [&](const Mission& mission) {
    if (mission->State != MissionInstance::MissionState::Collectable) return false;
    const auto design = mission->GetPrototype(_protoDB);
    return category.empty() || (design && design->Category == category);
  }));
}

bool MissionManager::IsMissionTierCompleted(int32_t tier) const {
  return std::ranges::all_of(_missions, [&](const Mission& mission) {
    const auto design = mission->GetPrototype(_protoDB);
    return !design || design->Tier != tier || IsMissionCompleted(mission->ProtoID);
  });
}

void MissionManager::HandleAlertJson(const Json::Value& alerts) {
  std::set<std::string> announced;  // kinds of notification
  for (const Json::Value& alert : alerts.Elements()) {
    const std::string id = alert["missionProtoID"].Text();
    const auto code = Json::Converter::AsEnum<MissionAlertStatus>(alert["alertCode"]);
    // Failed missions are tracked, but the player is not told about them.
    if (code != MissionAlertStatus::None && code != MissionAlertStatus::Failed) {
      _alerts.push_back({id, code});
    }
    TrackingManager& tracking = TrackingManager::Current();
    const Mission mission = GetMissionByProtoID(id);
    if (code == MissionAlertStatus::Failed) tracking.TrackMissionFailed(id);
    if (!mission) continue;
    if (code == MissionAlertStatus::Activated) {
      tracking.TrackMissionStart(*mission);
      announced.insert(Notifications::NotificationMissionsAvailable);
      AnnounceTheEndOf(*mission, _protoDB);
    } else if (code == MissionAlertStatus::Collectable) {
      tracking.TrackMissionCompleted(*mission);
      announced.insert(Notifications::NotificationMissionsCollectable);
    }
  }
  const Ref<OstrelApp> app = OstrelApp::Instance();
  for (const std::string& kind : announced) {
    if (app)
      app->GetLocalNofitQueue().AddLocalNotifsForEventTrigger(
          kind, app->GetMissionsController().GetDailyMissionTimeLeft());
  }
}
