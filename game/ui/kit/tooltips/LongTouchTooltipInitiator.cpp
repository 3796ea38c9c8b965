#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"

#include "engine/toolkit/Touch.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/tooltips/TooltipHub.h"
#include "game/ui/kit/widgets/HoldButtonElement.h"

static const Json::Registered<LongTouchTooltipInitiator> registered;

namespace {

constexpr std::string_view HealthTooltipKey = "tooltip.health";

}  // namespace

void LongTouchTooltipInitiator::Describe(Type<LongTouchTooltipInitiator>& type) {
  type.Base<Component>();
  type.Field("hold", &LongTouchTooltipInitiator::hold);
  type.Field("layer", &LongTouchTooltipInitiator::layer);
  type.Operation("OnDragOut", &LongTouchTooltipInitiator::OnDragOut);
  type.Operation("InitiateNow", &LongTouchTooltipInitiator::InitiateNow);
}

void LongTouchTooltipInitiator::OnCreated() {
  if (!hold) hold = Owner().Get<HoldButtonElement>();
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!hold || !app) return;
  hold->RegisterHoldCallback(app->GetGlobalConfig().touchHoldTime, {this, &LongTouchTooltipInitiator::OnHold},
                             {this, &LongTouchTooltipInitiator::OnRelease});
}

void LongTouchTooltipInitiator::OnFrame() {
  if (_currentTooltip) tooltipUpdateDelegate(*_currentTooltip);
}

// Only if the press began here. A finger that just passes over the widget causes no release to reset this.
void LongTouchTooltipInitiator::OnDragOut(Ref<Object>) {
  if (hold && hold->pressed) _suppressHold = true;
}

// When the player lifts the finger after reading the tooltip, that must not count as a tap.
void LongTouchTooltipInitiator::OnHold() {
  if (std::exchange(_suppressHold, false)) return;
  InitiateNow();
  if (!_currentTooltip) return;
  for (Touch* touch : Touch::Active()) {
    if (touch->pressed == &hold->Owner()) touch->mayClick = false;
  }
}

void LongTouchTooltipInitiator::OnRelease() {
  _suppressHold = false;
  ForceCloseTooltip();
}

std::shared_ptr<const TooltipData> LongTouchTooltipInitiator::GetTooltipData() const {
  return tooltipDataDelegate();
}

void LongTouchTooltipInitiator::InitiateNow() {
  const std::shared_ptr<const TooltipData> data = GetTooltipData();
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!data || !app || _currentTooltip) return;
  const std::string key =
      data->toolTipPrefabName.empty() ? std::string(TooltipHub::UIKey) : data->toolTipPrefabName;
  if (key != TooltipHub::UIKey && key != HealthTooltipKey) return;

  const Ref<Object> made = app->GetUIManager().AppendToLayer(layer, key);
  if (!made) return;
  _currentTooltip = made->Get<TooltipHub>();
  _currentTooltip->Setup(TooltipHub::FingerPosition(), *data,
                         {this, &LongTouchTooltipInitiator::OnCloseTooltip});
  app->GetEventManager().TriggerEvent(TooltipOpenedEventName, _currentTooltip);
}

void LongTouchTooltipInitiator::ForceCloseTooltip() {
  if (_currentTooltip) _currentTooltip->Close();
}

void LongTouchTooltipInitiator::OnCloseTooltip() {
  const Ref<TooltipHub> tooltip = std::exchange(_currentTooltip, nullptr);
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!tooltip || !app) return;
  app->GetEventManager().TriggerEvent(TooltipClosedEventName, tooltip);
  if (!tooltip) return;  // a listener has cleared its layer
  tooltip->Teardown();
  app->GetUIManager().RemoveFromLayer(layer, &tooltip->Owner());
}
