#include "game/events/MapLiveEventFrameUIController.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "game/analytics/TrackingManager.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/currency/CurrencyButton.h"

static const Json::Registered<MapLiveEventFrameUIController> registered;

void MapLiveEventFrameUIController::Describe(Type<MapLiveEventFrameUIController>& type) {
  type.Base<MapFrameUIController>();
  JSON_FIELDS(MapLiveEventFrameUIController, eventTimeLabel, mapCountLabel, mapTimerLabel,
              mapCountProgressBar, mapRefreshButton);
  type.Operation("RefreshMap", &MapLiveEventFrameUIController::RefreshMap);
}

// --- opening and closing

void MapLiveEventFrameUIController::OnEnter(int32_t direction, const std::any& param) {
  using Frame = MapLiveEventFrameUIController;
  EventManager& events = App().GetEventManager();
  _heard.On(events, OutpostManager::AutoResolveEventName, {this, &Frame::AskForCounters});
  _heard.On(events, OutpostManager::MapCoolDownDataEventName, {this, &Frame::OnCounted});
  _heard.On(events, OutpostManager::RefreshMapTransactionCompleteEventName, {this, &Frame::OnMoreBought});
  _heard.On(events, OutpostManager::ResetMapBattleCountTransactionCompleteEventName,
            {this, &Frame::OnMoreBought});
  MapFrameUIController::OnEnter(direction, param);
}

void MapLiveEventFrameUIController::RefreshMapFrame(const Params& param) {
  MapFrameUIController::RefreshMapFrame(param);
  _counters.reset();
  _prevTimeRemaining = -1;
  ShowCounters();
  AskForCounters();
}

// --- how many battles are left today

void MapLiveEventFrameUIController::AskForCounters() {
  if (const CampaignMap* chapter = Chapter())
    App().GetProfile().OutpostManager().GetMapCoolDownData(chapter->MapSetID);
}

void MapLiveEventFrameUIController::OnCounted(const OutpostManager::MapCoolDownData& counters) {
  const CampaignMap* chapter = Chapter();
  if (!chapter || counters.MapSetId != chapter->MapSetID) return;
  _counters = counters;
  ShowCounters();
}

void MapLiveEventFrameUIController::OnMoreBought() {
  _isResetOrRefreshTransactionInFlight = false;
  UpdateRefreshButton();
}

Allowance MapLiveEventFrameUIController::Today() const {
  const CampaignMap* chapter = Chapter();
  return chapter && _counters ? Allowance::OfChapter(*chapter, *_counters) : Allowance();
}

void MapLiveEventFrameUIController::ShowCounters() {
  const CampaignMap* chapter = Chapter();
  const Allowance today = Today();
  SetShown(mapCountLabel, today.left.has_value());
  SetShown(mapCountProgressBar, today.left.has_value());
  if (today.left) {
    const int32_t most = chapter->DailyMaximum;
    mapCountLabel->SetText(
        T("map_event_battles", {{"left", std::to_string(*today.left)}, {"most", std::to_string(most)}}));
    mapCountProgressBar->SetValue(static_cast<float>(*today.left) / static_cast<float>(most));
  }
  _countdownEnd = today.IsUsedUp() ? Moment::EndOfDay() : today.rests ? _counters->CooldownEndTime : 0;
  _countsAnew.At(_countdownEnd > 0 ? _countdownEnd : Moment::EndOfDay(),
                 {this, &MapLiveEventFrameUIController::AskForCounters});
  ShowCountdown();
  UpdateRefreshButton();
}

void MapLiveEventFrameUIController::UpdateRefreshButton() {
  const std::optional<RefreshOffer> offer = Today().more;
  SetShown(mapRefreshButton, offer.has_value());
  if (!offer) return;
  mapRefreshButton->UpdateCurrency(std::vector{offer->price}, offer->Caption(), "", "",
                                   {.showInvalidClickMessage = false, .currencyPrompt = true});
  mapRefreshButton->SetEnableState(!_isResetOrRefreshTransactionInFlight);
}

void MapLiveEventFrameUIController::RefreshMap() {
  if (_isResetOrRefreshTransactionInFlight) return;
  if (const std::optional<RefreshOffer> offer = Today().more) {
    _isResetOrRefreshTransactionInFlight = true;
    TrackingManager::Current().TrackRefreshUpgradeEvents("UpgradeEventsMap", offer->price);
    offer->Buy();
  }
  UpdateRefreshButton();
}

// --- the clock

void MapLiveEventFrameUIController::OnFrame() {
  if (!_param || !_param->campaign) return;
  ShowEventTime();
  if (_countdownEnd > 0) ShowCountdown();
  LeaveClosedEvent();
}

bool MapLiveEventFrameUIController::IsOpenAt(int64_t time) const {
  return App().GetCampaignManager().ScheduleManager().IsCampaignWithMapActive(*_param->campaign,
                                                                              _param->mapId, time);
}

bool MapLiveEventFrameUIController::IsOpen() const {
  return IsOpenAt(ServerTime::Now);
}

void MapLiveEventFrameUIController::ShowEventTime() {
  const int64_t left = App().GetCampaignManager().ScheduleManager().GetLeastLogicalTimeRemaining(
      *_param->campaign, _param->mapId, ServerTime::Now);
  if (std::exchange(_prevTimeRemaining, left) == left) return;
  const char* text = IsOpen() ? "tf_map_frame_liveevent_time" : "tf_event_status_closed";
  eventTimeLabel->SetText(left <= 0 ? "" : T(text, {{"time", DurationText(left)}}));
}

void MapLiveEventFrameUIController::ShowCountdown() {
  const int64_t left = _countdownEnd - ServerTime::Now;
  const bool bringsMore = left > 0 && IsOpenAt(_countdownEnd);  // the event may close before that
  SetShown(mapTimerLabel, bringsMore);
  if (!bringsMore) return;
  SetShown(mapCountProgressBar, false);  // the label takes its place
  mapTimerLabel->SetText(T("tf_play_again_in") + " " + DurationText(left));
}

// A player may also come back from the event's last battle, or follow a letter, when it has already closed.
void MapLiveEventFrameUIController::LeaveClosedEvent() {
  if (IsOpen() || std::exchange(_isLeaving, true)) return;
  const bool comesAgain = _prevTimeRemaining > 0;
  const std::string time = DurationText(_prevTimeRemaining);
  const auto leave = [this] {  // unless the event has opened again
    _isLeaving = !IsOpen();
    if (_isLeaving) OnBackClicked();
  };
  Helpers::QueueBasicPopup(T(comesAgain ? "map_event_closed_title" : "map_event_over_title"),
                           T(comesAgain ? "map_event_closed_text" : "map_event_over_text", {{"time", time}}),
                           T("tf_okay"), {this, leave});
}
