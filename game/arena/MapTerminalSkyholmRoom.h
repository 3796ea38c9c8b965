#pragma once

#include "game/data/records/CampaignPrototype.h"
#include "game/hub/SkyholmRoom.h"

// The arena's gate: a tap on it opens the tournaments.
class MapTerminalSkyholmRoom final : public SkyholmRoom {
 public:
  static constexpr const char* RoomName = "MapTerminalRoom";
  static constexpr EventName<> MapTerminalRoomReadyEventName{"MapTerminalRoomReady"};  // it is open
  static void Describe(Type<MapTerminalSkyholmRoom>& type);

 protected:
  void OnSetup() override;
  void OnUnlocked() override;
  Routine RoomEnterCoroutine(RoomParams param) override;
  void OnRoomExited(const Ref<SkyholmRoom>& nextRoom) override;
  void DoClick() override;

 private:
  CampaignType eventType = CampaignType::PvP;
  CampaignSubType eventSubType = CampaignSubType::PvP;
};
