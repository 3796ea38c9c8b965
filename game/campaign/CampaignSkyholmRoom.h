#pragma once

#include "game/hub/SkyholmRoom.h"

struct MapSkyholmRoomParams;

// The way to the battles: a tap on it opens the map room on the map to play next.
class CampaignSkyholmRoom final : public SkyholmRoom {
 public:
  static void Describe(Type<CampaignSkyholmRoom>& type);

  // As it was played last, or the heroic one if there is one.
  static std::shared_ptr<MapSkyholmRoomParams> NextMap(bool forceHeroicMode = false);

  int32_t PlayerLevelRequirement() override { return ROOM_HAS_NO_LEVEL_REQUIREMENT; }
  std::optional<std::vector<Currency>> CostRequirement() override { return std::vector<Currency>(); }

 protected:
  Routine RoomEnterCoroutine(RoomParams param) override;
  void DoClick() override;
};
