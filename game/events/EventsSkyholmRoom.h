#pragma once

#include "game/assets/AssetHandle.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/hub/SkyholmRoom.h"

class MeshRenderer;
class Texture;

// A room for one kind of live events; a tap opens their menu. Once the room is unlocked, a sign counts down
// to the next event, and a poster may show the hero whose shards can be won.
class EventsSkyholmRoom final : public SkyholmRoom {
 public:
  static constexpr EventName<> UnlockedEvent{"EventsRoomUnlocked"};  // the inbox now has letters for them
  static void Describe(Type<EventsSkyholmRoom>& type);

  // --- set in the scene
  Ref<Object> sign;  // visible from the overview while it counts down
  Ref<Object> TimerScreenNode;
  CampaignType eventType = CampaignType::LiveEvent;
  CampaignSubType EventSubType = CampaignSubType::None;
  Ref<MeshRenderer> mapBgQuad;  // the poster, hidden while it has no picture

 protected:
  void OnSetup() override;
  void OnUnlocked() override;
  Routine RoomEnterCoroutine(RoomParams param) override;
  void DoClick() override;

 private:
  void ShowSign();
  void ShowTimer();
  void UpdatePortrait();
  std::string PortraitOfNextHero() const;  // "" if there is none
  void OnTextureLoaded(AssetHandle<Texture> handle);

  AssetHandle<Texture> _textureHandle;
};
