#pragma once

#include "game/hub/SkyholmRoom.h"

class DailyDripUIController;
class FloatersUIController;

// The well, which fills by itself. A tap collects what is in it, or tells when there will be enough.
class DailyDripSkyholmRoom final : public SkyholmRoom {
 public:
  static void Describe(Type<DailyDripSkyholmRoom>& type);

 protected:
  void OnSetup() override;
  void OnTeardown() override;
  Routine RoomEnterCoroutine(RoomParams param) override;
  void OnUnlocked() override;
  void DoClick() override;

 private:
  void OnDailyDripCollectSuccess(const Json::Value& response);

  Ref<Object> signNode;  // the sign floats above it

  Ref<DailyDripUIController> _dailyDrip;
  Ref<FloatersUIController> _floatersUI;
  int32_t _floaterId = 0;
  bool _isCollecting = false;
};
