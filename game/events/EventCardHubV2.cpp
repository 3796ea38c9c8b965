#include "game/events/EventCardHubV2.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/CostManager.h"
#include "game/events/EventSeenTracking.h"
#include "game/events/EventUtils.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmState.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/rewards/HelpersRewards.h"

static const Json::Registered<EventCardHubV2> registered;

void EventCardHubV2::Describe(Type<EventCardHubV2>& type) {
  type.Base<Component>();
  JSON_FIELDS(EventCardHubV2, titleText, statusBannerText, imageDescriptionText, infoDescriptionText,
              titleBackgrounds, eventImage, images, rewards, potentialRewardsGrid);
  JSON_FIELDS(EventCardHubV2, badge, regularButton, pvpButton, regularButtonLabel, pvpButtonLabel,
              currencyButton);
  type.Operation("OnClickGoButton", &EventCardHubV2::OnClickGoButton);
  type.Operation("OnClickPvPButton", &EventCardHubV2::OnClickPvPButton);
  type.Operation("OnInfoToggle", &EventCardHubV2::OnInfoToggle);
}

void EventCardHubV2::Setup(OstrelApp& app, const ScheduledEvent& scheduledEvent) {
  _scheduledEvent = scheduledEvent;
  const CampaignMap& map = _scheduledEvent.Map;
  const auto text = [&](const std::string& id) { return id.empty() ? "" : T(id); };
  titleText->SetText(text(map.Name));
  imageDescriptionText->SetText(text(map.Description));
  infoDescriptionText->SetText(text(map.ConditionsDescription));
  SetAffinityBG(map.Affinity);
  SetState(_scheduledEvent.IsEventOpen(ServerTime::Now));
  eventImage->SetTextureName(map.Image);
  badge->Teardown();
  badge->Setup(
      std::make_shared<LiveEventListBadgeContext>([event = _scheduledEvent] { return std::vector{event}; }));
  Helpers::CreatePotentialRewardsGridChildrenForCampaignMap(app, &map, *potentialRewardsGrid);
  potentialRewardsGrid->Reposition();
  ShowSide(false);
  UpdateTimer();
}

void EventCardHubV2::SetAffinityBG(CampaignAffinity affinity) {
  const auto index = static_cast<size_t>(affinity);
  for (size_t i = 0; i < titleBackgrounds.size(); ++i)
    SetShown(titleBackgrounds[i], i == (index < titleBackgrounds.size() ? index : 0));
}

// --- open or closed

void EventCardHubV2::SetState(bool isOpen) {
  const CampaignMap& map = _scheduledEvent.Map;
  const bool purchaseRequired = !map.CurrencyID.empty();
  if (purchaseRequired) {
    const Currency price(CostManager::GetCurrencyFromCurrencyProto(map.CurrencyID), map.CurrencyValue);
    currencyButton->UpdateCurrency(std::vector{price}, T("tf_purchase_scheduledEvent"), "", "",
                                   {.showInvalidClickMessage = false, .currencyPrompt = true});
  }
  SetShown(currencyButton, purchaseRequired);
  SetButton(*regularButton, CampaignType::LiveEvent, isOpen);
  SetButton(*pvpButton, CampaignType::PvP, isOpen);
  _lastOpenState = isOpen;
}

void EventCardHubV2::SetButton(UIButton& button, CampaignType type, bool isOpen) {
  const bool isShown = _scheduledEvent.Map.CurrencyID.empty() && _scheduledEvent.Campaign->Type == type;
  button.Owner().SetActive(isShown);
  button.SetIsEnabled(isShown && isOpen);
  const Ref<Label>& label = &button == regularButton.Get() ? regularButtonLabel : pvpButtonLabel;
  label->SetText(T(isOpen ? "tf_go_now" : "tf_upcoming"));
}

void EventCardHubV2::OnFrame() {
  if (!_scheduledEvent.Campaign) return;
  UpdateTimer();
  const bool isOpen = _scheduledEvent.IsEventOpen(ServerTime::Now);
  if (isOpen == _lastOpenState) return;
  SetState(isOpen);
  if (!isOpen) EventSeenTracking::MarkEventUnseen(App().GetOptionsManager(), _scheduledEvent);
}

void EventCardHubV2::UpdateTimer() {
  const int64_t now = ServerTime::Now;
  const std::string time = DurationText(_scheduledEvent.GetTimeRemainingForCurrentState(now));
  statusBannerText->SetText(
      T(_scheduledEvent.IsEventOpen(now) ? "tf_event_status_open" : "tf_event_status_closed",
        {{"time", time}}));
}

// --- taps

bool EventCardHubV2::ClickGoButton() {
  if (!regularButton->Owner().ActiveSelf() || !regularButton->IsEnabled()) return false;
  EventUtils::GoToLiveEventMap(App(), _scheduledEvent, true);
  return true;
}

void EventCardHubV2::SetupPVPFTUE() {
  UIHighlight::On(pvpButton->Owner(), "PvP Button");
}

void EventCardHubV2::OnClickPvPButton() {
  if (!SkyholmState::Current()) return;
  UISoundManager::Play("Teleporter");
  SkyholmDoor::Open("arena", {{"event", _scheduledEvent.OwningScheduleId}});
  EventSeenTracking::MarkEventSeen(App().GetOptionsManager(), _scheduledEvent);
}

void EventCardHubV2::OnInfoToggle() {
  ShowSide(images->ActiveSelf());
}

void EventCardHubV2::ShowSide(bool showsRules) {
  images->SetActive(!showsRules);
  rewards->SetActive(showsRules);
  if (const Ref<TweenAlpha> fade = (showsRules ? rewards : images)->Get<TweenAlpha>()) {
    fade->ResetToBeginning();
    fade->PlayForward();
  }
}
