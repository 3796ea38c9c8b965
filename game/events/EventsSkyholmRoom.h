#pragma once

#include "game/assets/AssetHandle.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/hub/SkyholmRoom.h"

class MeshRenderer;
class Texture;

// A room of live events: a tap leads to the menu of its kind. Once it is open, a sign in it counts down to
// the next one, and a poster may show the hero whose shards are to be won.
class EventsSkyholmRoom final : public SkyholmRoom {
 public:
  static constexpr EventName<> UnlockedEvent{"EventsRoomUnlocked"};  // there are letters about its events now
  static void Describe(Type<EventsSkyholmRoom>& type);

  // --- set in the scene
  Ref<Object> sign;  // seen from the overview, while it has something to count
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
  std::string PortraitOfNextHero() const;  // "" when there is none
  void OnTextureLoaded(AssetHandle<Texture> handle);

  AssetHandle<Texture> _textureHandle;
};
