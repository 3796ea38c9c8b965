#pragma once

#include "game/hub/SkyholmRoom.h"

class DailyDripUIController;
class FloatersUIController;

// The well, which fills by itself. A tap draws what has gathered, or says when there will be enough.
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

  Ref<Object> signNode;  // over which the sign floats

  Ref<DailyDripUIController> _dailyDrip;
  Ref<FloatersUIController> _floatersUI;
  int32_t _floaterId = 0;
  bool _isCollecting = false;
};
