#pragma once

#include "game/hub/SkyholmRoom.h"

// The night market: a tap on it opens the store, and parcels are unwrapped in front of its stalls, by the
// light of lanterns. It is always unlocked.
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
  static void SetVFXActive(const Ref<Object>& vfx, bool active);  // switches all its effects
  void SetNight(bool isNight);

  Ref<Object> RoomVFX1, RoomVFX2;
  std::vector<Ref<Object>> day;  // the hub's light and clouds, which are off in here
  Ref<Object> night;
};
