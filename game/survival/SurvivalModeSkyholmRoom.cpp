#include "game/survival/SurvivalModeSkyholmRoom.h"

#include "engine/objects/References.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/OstrelApp.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/survival/SurvivalModeMapUIController.h"
#include "game/ui/framework/UISoundManager.h"

namespace {

const Json::Registered<SurvivalModeSkyholmRoom> room;
const Json::Registered<SurvivalModeSkyholmObjectController> lantern;

}  // namespace

void SurvivalModeSkyholmRoom::OnSetup() {
  if (IsActivated()) _app->GetEventManager().QueueEvent(SurvivalModeRoomReadyEventName);
}

void SurvivalModeSkyholmRoom::OnUnlocked() {
  _app->GetTrackingManager().TrackSkyholmRoomUnlock(RoomName);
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
  const Ref<OstrelApp> app = OstrelApp::Instance();
  SetGlobeActive(false);
  if (!app) return;
  app->GetEventManager().AddListener(this, SurvivalModeSkyholmRoom::SurvivalModeRoomReadyEventName.name);
  app->GetEventManager().AddListener(this, SurvivalModeManager::SurvivalModeRolledOverMessage.name);
}

void SurvivalModeSkyholmObjectController::OnDestroyed() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  app->GetEventManager().DetachListener(this, SurvivalModeSkyholmRoom::SurvivalModeRoomReadyEventName.name);
  app->GetEventManager().DetachListener(this, SurvivalModeManager::SurvivalModeRolledOverMessage.name);
}

bool SurvivalModeSkyholmObjectController::HandleEvent(const IEvent& event) {
  event.Is(SurvivalModeManager::SurvivalModeRolledOverMessage) ? SetGlobeActive(true) : UpdateGlobe();
  return false;
}

void SurvivalModeSkyholmObjectController::UpdateGlobe() {
  const SurvivalModeManager& run = OstrelApp::Instance()->GetSurvivalModeManager();
  SetGlobeActive(run.DataLoaded() && run.NumNodesCleared == 0 && run.EngagedNode < 0);
}

void SurvivalModeSkyholmObjectController::SetGlobeActive(bool active) {
  redGlobeObject->SetActive(active);
  blueGlobeObject->SetActive(!active);
}
