#include "game/hub/screen/SkyholmEventTimerUIHub.h"

#include "engine/toolkit/Label.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/events/EventUtils.h"
#include "game/hub/SkyholmV2Controller.h"
#include "game/missions/MissionsUC.h"

static const Json::Registered<SkyholmEventTimerUIHub> registered;

void SkyholmEventTimerUIHub::Describe(Type<SkyholmEventTimerUIHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(SkyholmEventTimerUIHub, Label);
}

void SkyholmEventTimerUIHub::OnEnter(CampaignSubType shown) {
  using Schedule = EventScheduleManager;
  _subType = shown;
  _heard.OnAny(
      App().GetEventManager(),
      {MissionsUC::DailyMissionTimerEventName.name,  // every second
       Schedule::LiveEventBecameVisibleMessage.name, Schedule::LiveEventScheduleActivatedMessage.name,
       Schedule::LiveEventScheduleDeactivatedMessage.name, Schedule::LiveEventOpenedMessage.name,
       Schedule::LiveEventClosedMessage.name},
      {this, &SkyholmEventTimerUIHub::SetTime});
  SetTime();
}

void SkyholmEventTimerUIHub::SetTime() {
  const auto events = App().GetCampaignManager().ScheduleManager().GetCachedSortedScheduledEvents(
      EventUtils::CacheIdForCampaign(_subType, CampaignType::LiveEvent), ServerTime::Now,
      CampaignType::LiveEvent, _subType);
  for (const ScheduledEvent& event : events) {
    const int64_t remaining = event.GetTimeRemainingForCurrentState(ServerTime::Now);
    if (remaining > 0) return Label->SetText(DurationText(remaining));
  }
  Label->SetText("");
}

void SkyholmV2Controller::ShowEventTimer(const Ref<Object>& tracked, CampaignSubType subType) {
  constexpr float scale = 0.015f;
  const Ref<UIElement> timer = Enter(SkyholmEventTimerUIHub::UIKey, tracked, subType);
  if (!timer) return;
  timer->Owner().SetLayerOfTree(tracked->Layer());
  timer->Owner().SetLocalPlace(Vec3(0), FromEuler({0, 180, 0}), Vec3(scale));
}
