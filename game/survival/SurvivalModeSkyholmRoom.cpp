#include "game/survival/SurvivalModeSkyholmRoom.h"

#include "engine/objects/References.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/survival/SurvivalModeMapUIController.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UISoundManager.h"

namespace {

const Json::Registered<SurvivalModeSkyholmRoom> room;
const Json::Registered<SurvivalModeSkyholmObjectController> lantern;

}  // namespace

void SurvivalModeSkyholmRoom::OnSetup() {
  if (IsActivated()) _app->GetEventManager().QueueEvent(SurvivalModeRoomReadyEventName);
}

void SurvivalModeSkyholmRoom::OnUnlocked() {
  TrackingManager::Current().TrackSkyholmRoomUnlock(RoomName);
  _app->GetEventManager().QueueEvent(SurvivalModeRoomReadyEventName);
}

Routine SurvivalModeSkyholmRoom::RoomEnterCoroutine(RoomParams) {
  co_await NextFrame();
}

void SurvivalModeSkyholmRoom::DoClick() {
  _app->GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName, "Campaign");
  SurvivalModeMapUIController::Show();
}

void SurvivalModeSkyholmObjectController::Describe(Type<SurvivalModeSkyholmObjectController>& type) {
  type.Base<Component>();
  JSON_FIELDS(SurvivalModeSkyholmObjectController, blueGlobeObject, redGlobeObject);
}

void SurvivalModeSkyholmObjectController::OnCreated() {
  SetGlobeActive(false);
  if (!OstrelApp::Instance()) return;
  EventManager& events = App().GetEventManager();
  _heard.On(events, SurvivalModeSkyholmRoom::SurvivalModeRoomReadyEventName,
            {this, &SurvivalModeSkyholmObjectController::UpdateGlobe});
  _heard.On(events, SurvivalModeManager::SurvivalModeRolledOverMessage,
            {this, [this] { SetGlobeActive(true); }});
}

void SurvivalModeSkyholmObjectController::UpdateGlobe() {
  const SurvivalModeManager& run = App().GetSurvivalModeManager();
  SetGlobeActive(run.DataLoaded() && run.NumNodesCleared == 0 && run.EngagedNode < 0);
}

void SurvivalModeSkyholmObjectController::SetGlobeActive(bool active) {
  redGlobeObject->SetActive(active);
  blueGlobeObject->SetActive(!active);
}

// True from when the room can be opened until the player has been told about it.
bool FTUEManager::IsInFTUERedAlerts() const {
  const Ref<SkyholmState> hub = SkyholmState::Current();
  const Ref<SkyholmRoom> room = hub ? hub->GetRoom(SurvivalModeSkyholmRoom::RoomName) : nullptr;
  return Player() && room && _app->GetGlobalConfig().enableFTUE &&
         !Player()->HasSeen(FTUESeenFlags::FTUExtraRedAlerts) &&
         room->PlayerMeetsRoomRequirements() == SkyholmRoom::RequirementState::Met;
}
