#include "game/hub/SkyholmEventTimerUIHub.h"

#include "engine/toolkit/Label.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/ServerTime.h"
#include "game/cellar/TimeHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/events/EventUtils.h"
#include "game/missions/MissionsUC.h"

namespace {

const Json::Registered<SkyholmEventTimerUIHub> registered;

constexpr std::string_view heard[] = {MissionsUC::DailyMissionTimerEventName.name,  // every second
                                      EventScheduleManager::LiveEventBecameVisibleMessage.name,
                                      EventScheduleManager::LiveEventScheduleActivatedMessage.name,
                                      EventScheduleManager::LiveEventScheduleDeactivatedMessage.name,
                                      EventScheduleManager::LiveEventOpenedMessage.name,
                                      EventScheduleManager::LiveEventClosedMessage.name};

}  // namespace

void SkyholmEventTimerUIHub::Describe(Type<SkyholmEventTimerUIHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(SkyholmEventTimerUIHub, Label);
}

void SkyholmEventTimerUIHub::OnEnter(int32_t, const std::any& param) {
  _subType = Parameter::Require<CampaignSubType>(param);
  _app = OstrelApp::Instance();
  for (const std::string_view name : heard) _app->GetEventManager().AddListener(this, name);
  SetTime();
}

void SkyholmEventTimerUIHub::OnExit(int32_t) {
  if (!_app) return;
  for (const std::string_view name : heard) _app->GetEventManager().DetachListener(this, name);
}

bool SkyholmEventTimerUIHub::HandleEvent(const IEvent&) {
  SetTime();
  return false;
}

void SkyholmEventTimerUIHub::SetTime() {
  if (!_app) return;
  const auto events = _app->GetCampaignManager().ScheduleManager().GetCachedSortedScheduledEvents(
      EventUtils::CacheIdForCampaign(_subType, CampaignType::LiveEvent), ServerTime::Now,
      CampaignType::LiveEvent, _subType);
  for (const ScheduledEvent& event : events) {
    const int64_t remaining = event.GetTimeRemainingForCurrentState(ServerTime::Now);
    if (remaining > 0)
      return Label->SetText(TimeHelpers::FormatTimeRemaining(_app->GetLocalizationManager(), remaining));
  }
  Label->SetText("");
}
