#pragma once

#include "game/cellar/Listening.h"
#include "game/hub/SkyholmRoom.h"

struct SurvivalModeSkyholmRoomParams final : BaseSkyholmRoomParams {};

// The long table: a tap on it opens the map of the day's threats.
class SurvivalModeSkyholmRoom final : public SkyholmRoom {
 public:
  static constexpr const char* RoomName = "SurvivalModeRoom";
  static constexpr EventName<> SurvivalModeRoomReadyEventName{"SurvivalModeRoomReady"};  // it is open
  static void Describe(Type<SurvivalModeSkyholmRoom>& type) { type.Base<SkyholmRoom>(); }

 protected:
  void OnSetup() override;
  void OnUnlocked() override;
  Routine RoomEnterCoroutine(RoomParams param) override;
  void DoClick() override;
};

// The lantern next to the table. It is red until the player begins with the day's threats, and then blue.
class SurvivalModeSkyholmObjectController final : public Component {
 public:
  static void Describe(Type<SurvivalModeSkyholmObjectController>& type);

  void OnCreated() override;

 private:
  void UpdateGlobe();
  void SetGlobeActive(bool active);

  Ref<Object> blueGlobeObject, redGlobeObject;
  Listening _heard;
};
