#pragma once

#include "game/data/records/CampaignPrototype.h"
#include "game/hub/QuietSkyholmRoom.h"

// A room of live events: once it is open, a sign in it counts down to the next one.
// later: EventSelectionMenuUIController::Show on a tap, and the portrait of the event's hero
class EventsSkyholmRoom final : public QuietSkyholmRoom {
 public:
  static void Describe(Type<EventsSkyholmRoom>& type);

  Ref<Object> TimerScreenNode;
  CampaignSubType EventSubType = CampaignSubType::None;

 protected:
  void OnSetup() override;
  void OnUnlocked() override;

 private:
  void ShowTimer();
};
