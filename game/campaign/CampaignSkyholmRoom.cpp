#include "game/campaign/CampaignSkyholmRoom.h"

#include "game/analytics/TrackingManager.h"
#include "game/battle/OutpostManager.h"
#include "game/campaign/MapSkyholmRoom.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/hub/RoomUIController.h"
#include "game/hub/SkyholmDoor.h"
#include "game/ui/framework/UISoundManager.h"

namespace {

const Json::Registered<CampaignSkyholmRoom> registered;

void ShowNextMap(bool forceHeroicMode = false) {
  RoomUIController::Show(MapSkyholmRoom::RoomName, CampaignSkyholmRoom::NextMap(forceHeroicMode), false);
}

const SkyholmDoor door("campaign", SkyholmDoor::AlsoByLink, [](const URLHandler::Arguments& query) {
  ShowNextMap(URLHandler::FirstValue(query, "mode") == "heroic");
});

}  // namespace

void CampaignSkyholmRoom::Describe(Type<CampaignSkyholmRoom>& type) {
  type.Base<SkyholmRoom>();
}

std::shared_ptr<MapSkyholmRoomParams> CampaignSkyholmRoom::NextMap(bool forceHeroicMode) {
  const auto next = std::make_shared<MapSkyholmRoomParams>();
  OutpostManager::GetNextCampaignAndMap(App(), next->campaignProtoId, next->mapProtoId, forceHeroicMode);
  return next;
}

Routine CampaignSkyholmRoom::RoomEnterCoroutine(RoomParams) {
  co_await NextFrame();
}

void CampaignSkyholmRoom::DoClick() {
  TrackingManager::Current().TrackUINavigationEntered("game", "battle");
  _app->GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName, "Campaign");
  ShowNextMap();
}
