#pragma once

#include "game/hub/SkyholmRoom.h"

// The notice board in the hub: a tap on it opens the missions.
class MissionsSkyholmRoom final : public SkyholmRoom {
 public:
  static void Describe(Type<MissionsSkyholmRoom>& type);

  int32_t PlayerLevelRequirement() override { return ROOM_HAS_NO_LEVEL_REQUIREMENT; }
  std::optional<std::vector<Currency>> CostRequirement() override { return std::vector<Currency>(); }

 protected:
  Routine RoomEnterCoroutine(RoomParams param) override;
  void DoClick() override;
};
