#pragma once

#include "game/cellar/Listening.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/ui/framework/ScreenOf.h"

class Label;

// The sign at a room for live events, with the time until the next one opens or closes. Its parameter is the
// CampaignSubType of these events.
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
