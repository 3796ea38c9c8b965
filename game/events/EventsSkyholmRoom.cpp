#include "game/events/EventsSkyholmRoom.h"

#include "engine/drawing/Properties.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"
#include "engine/objects/References.h"
#include "game/analytics/TrackingManager.h"
#include "game/assets/AssetManager.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/events/EventSelectionMenuUIController.h"
#include "game/hub/SkyholmScreen.h"
#include "game/hub/SkyholmV2Controller.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/tutorial/cutscenes/CutsceneUIController.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/rewards/HelpersRewards.h"

static const Json::Registered<EventsSkyholmRoom> registered;

void EventsSkyholmRoom::Describe(Type<EventsSkyholmRoom>& type) {
  type.Base<SkyholmRoom>();
  JSON_FIELDS(EventsSkyholmRoom, sign, TimerScreenNode, eventType, EventSubType, mapBgQuad);
}

void EventsSkyholmRoom::OnSetup() {
  for (const EventName<> change :
       {SkyholmScreen::SkyholmUICreatedEvent, SkyholmScreen::SkyholmUIRemovedEvent})
    _heard.On(_app->GetEventManager(), change, {this, &EventsSkyholmRoom::ShowSign});
  _heard.OnAny(
      _app->GetEventManager(),
      {CutsceneUIController::EVENT_CUTSCENE_STARTED.name, CutsceneUIController::EVENT_CUTSCENE_ENDED.name},
      {this, &EventsSkyholmRoom::ShowSign});
  if (IsActivated()) ShowTimer();
  UpdatePortrait();
}

void EventsSkyholmRoom::OnUnlocked() {
  TrackingManager::Current().TrackSkyholmRoomUnlock(roomName);
  _app->GetEventManager().TriggerEvent(UnlockedEvent);
  ShowTimer();
}

Routine EventsSkyholmRoom::RoomEnterCoroutine(RoomParams) {
  co_await NextFrame();
}

void EventsSkyholmRoom::DoClick() {
  _app->GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName, "Dungeon");
  EventSelectionMenuUIController::Show(eventType, EventSubType);
}

// The sign is not shown behind another room or during a scene, where nobody needs it.
void EventsSkyholmRoom::ShowSign() {
  const bool isSceneOn = _app && _app->GetCutsceneManager().CurrentCutscene();
  if (sign) sign->SetActive(IsActivated() && SkyholmScreen::Current() && !isSceneOn);
}

void EventsSkyholmRoom::ShowTimer() {
  ShowSign();
  if (!TimerScreenNode || TimerScreenNode->ChildCount() > 0) return;  // it stays there after a visit
  _app->GetSkyholmController().ShowEventTimer(TimerScreenNode, EventSubType);
}

// --- the poster

void EventsSkyholmRoom::UpdatePortrait() {
  if (!mapBgQuad) return;
  const std::string portrait = PortraitOfNextHero();
  SetShown(mapBgQuad, !portrait.empty() && _textureHandle);
  if (!portrait.empty() && _app->GetAssetManager().IsSetup())
    _app->GetAssetManager().LoadAssetAsync<Texture>(portrait, {this, &EventsSkyholmRoom::OnTextureLoaded});
}

std::string EventsSkyholmRoom::PortraitOfNextHero() const {
  const EventScheduleManager::Events events =
      _app->GetCampaignManager().ScheduleManager().GetSortedScheduledEvents(ServerTime::Now, eventType,
                                                                            EventSubType);
  if (events.empty()) return "";
  for (const Reward& reward : Helpers::GetPotentialRewardsForCampaignMap(*_app, &events.front().Map)) {
    if (reward.Type != Reward::RewardShard) continue;
    const std::string hero = _app->GetCharacterAttributeIndex().GetCharacterProtoIDByShardID(reward.ID);
    const auto look = _app->GetProgressionDataManager().CharacterViewData().GetViewData(hero, 1);
    return look ? look->Portrait : AssetId();
  }
  return "";
}

void EventsSkyholmRoom::OnTextureLoaded(AssetHandle<Texture> handle) {
  if (!handle.IsLoaded()) return;
  _textureHandle = std::move(handle);
  Properties block;
  block.SetColor("_Color", Color(1, 1, 1, 1));
  block.SetTexture("_MainTex", _textureHandle.Asset());
  mapBgQuad->SetBlock(block);
  SetShown(mapBgQuad, true);
}
