#include "game/store/parcels/GachaMomentRoom.h"

#include "engine/objects/References.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmState.h"
#include "game/store/StoreHub.h"
#include "game/ui/framework/UISoundManager.h"

static const Json::Registered<GachaMomentRoom> registered;

void GachaMomentRoom::Describe(Type<GachaMomentRoom>& type) {
  type.Base<SkyholmRoom>();
  JSON_FIELDS(GachaMomentRoom, RoomVFX1, RoomVFX2, day, night);
}

void GachaMomentRoom::SetVFXActive(const Ref<Object>& vfx, bool active) {
  if (!vfx) return;
  vfx->SetActive(true);
  for (const auto& effect : vfx->Children()) effect->SetActive(active);
}

void GachaMomentRoom::SetNight(bool isNight) {
  for (const Ref<Object>& part : day) part->SetActive(!isNight);
  night->SetActive(isNight);
}

Routine GachaMomentRoom::RoomEnterCoroutine(RoomParams) {
  SetNight(true);
  const auto arrived = std::make_shared<bool>(false);
  const Action<> note = [arrived] { *arrived = true; };
  _state->SnapToCameraNode(cameraNode, note);
  _app->GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName, "GachaOpen");
  while (!*arrived) co_await NextFrame();
  SetVFXActive(RoomVFX2, false);
  SetVFXActive(RoomVFX1, false);
  SetVFXActive(RoomVFX1, true);
  co_await Seconds(1.3f);
  SetVFXActive(RoomVFX2, true);
  co_await Seconds(0.7f);
  SetVFXActive(RoomVFX1, false);
}

void GachaMomentRoom::OnRoomEntered() {
  _app->GetEventManager().QueueEvent(RoomEnterComplete);
}

void GachaMomentRoom::OnRoomExited(const Ref<SkyholmRoom>&) {
  SetNight(false);
  SetVFXActive(RoomVFX1, false);
  SetVFXActive(RoomVFX2, false);
}

void GachaMomentRoom::DoClick() {
  TrackingManager::Current().TrackUINavigationEntered("game", "store");
  StoreHub::Show(StoreProductType::Packs);
}
