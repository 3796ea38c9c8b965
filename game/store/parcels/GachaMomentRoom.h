#pragma once

#include "game/hub/SkyholmRoom.h"

// The night market: a tap on it opens the store, and parcels are unwrapped before its stalls, by lantern
// light. It is open to everybody.
class GachaMomentRoom final : public SkyholmRoom {
 public:
  static constexpr const char* RoomName = "GachaMomentRoom";
  static constexpr EventName<> RoomEnterComplete{"GachaRoomEnterComplete"};
  static void Describe(Type<GachaMomentRoom>& type);

  bool IsActivated() override { return true; }
  RequirementState PlayerMeetsRoomRequirements() override { return RequirementState::Met; }
  int32_t PlayerLevelRequirement() override { return ROOM_HAS_NO_LEVEL_REQUIREMENT; }
  std::optional<std::vector<Currency>> CostRequirement() override { return std::vector<Currency>(); }

 protected:
  Routine RoomEnterCoroutine(RoomParams param) override;
  void OnRoomEntered() override;
  void OnRoomExited(const Ref<SkyholmRoom>& nextRoom) override;
  void DoClick() override;

 private:
  static void SetVFXActive(const Ref<Object>& vfx, bool active);  // all its effects
  void SetNight(bool isNight);

  Ref<Object> RoomVFX1, RoomVFX2;
  std::vector<Ref<Object>> day;  // the light and the clouds of the hub, which stay out of here
  Ref<Object> night;
};
