#pragma once

#include "game/hub/SkyholmRoom.h"

// The place of the lucky wheel. A light hangs above it while a turn is free.
class DailySpinSkyholmRoom final : public SkyholmRoom {
 public:
  static void Describe(Type<DailySpinSkyholmRoom>& type);

  void OnFrame() override;

 protected:
  Routine RoomEnterCoroutine(RoomParams param) override;
  void OnRoomEntered() override { wheel->SetActive(false); }
  void OnRoomExited(const Ref<SkyholmRoom>&) override { wheel->SetActive(true); }
  void OnUnlocked() override;
  void DoClick() override;

 private:
  Ref<Object> dailySpinFloater;
  Ref<Object> wheel;  // hidden while the screen shows its own wheel
};
