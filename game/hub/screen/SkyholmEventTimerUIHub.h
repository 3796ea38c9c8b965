#pragma once

#include "game/cellar/Listening.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/ui/framework/ScreenOf.h"

class Label;

// The sign at a room of live events that says how long it is until the next one opens or closes. It is
// entered with their CampaignSubType.
class SkyholmEventTimerUIHub final : public ScreenOf<CampaignSubType> {
 public:
  static constexpr const char* UIKey = "skyholm.eventTimer";
  static void Describe(Type<SkyholmEventTimerUIHub>& type);

  Ref<::Label> Label;

  void SetTime();

  void OnEnter(CampaignSubType shown) override;

 private:
  Listening _heard;
  CampaignSubType _subType = CampaignSubType::None;
};
