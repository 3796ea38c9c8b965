#pragma once

#include "game/hub/SkyholmRoom.h"

struct MapSkyholmRoomParams;

// The way to the battles: a tap opens the map room with the map to play next.
class CampaignSkyholmRoom final : public SkyholmRoom {
 public:
  static void Describe(Type<CampaignSkyholmRoom>& type);

  // In the mode that was played last, or in heroic mode, if that is forced and open.
  static std::shared_ptr<MapSkyholmRoomParams> NextMap(bool forceHeroicMode = false);

  int32_t PlayerLevelRequirement() override { return ROOM_HAS_NO_LEVEL_REQUIREMENT; }
  std::optional<std::vector<Currency>> CostRequirement() override { return std::vector<Currency>(); }

 protected:
  Routine RoomEnterCoroutine(RoomParams param) override;
  void DoClick() override;
};
