#include "game/battle/hud/BattleControlsHub.h"

#include "engine/toolkit/Sprite.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

const Json::Registered<BattleControlsButtonHub> registeredButton;
const Json::Registered<BattleControlsHub> registered;

using BattleControl = BattleUIController::BattleControl;

BattleUIController& Controller() {
  return OstrelApp::Instance()->GetBattleUIController();
}

}  // namespace

// --- a button

void BattleControlsButtonHub::Describe(Type<BattleControlsButtonHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(BattleControlsButtonHub, bgSprite, iconSprite, BgOnSpriteName, BgOffSpriteName, IconOnColor,
              ControlType);
}

void BattleControlsButtonHub::Setup() {
  _events = &OstrelApp::Instance()->GetEventManager();
  _events->AddListener(this, BattleUIController::BattleControlToggleEventName);
  Toggle(Controller().GetBattleControl(ControlType));
}

void BattleControlsButtonHub::Teardown() {
  if (_events) _events->DetachListener(this, BattleUIController::BattleControlToggleEventName);
}

bool BattleControlsButtonHub::HandleEvent(const IEvent& event) {
  const auto* change = event.Read(BattleUIController::BattleControlToggleEventName);
  if (change && change->control == ControlType) Toggle(change->newState);
  return false;
}

void BattleControlsButtonHub::Toggle(bool on) {
  bgSprite->SetSpriteName(on ? BgOnSpriteName : BgOffSpriteName);
  iconSprite->SetTint(on ? IconOnColor : Color{});
}

// --- the screen

void BattleControlsHub::Describe(Type<BattleControlsHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(BattleControlsHub, Buttons);
  type.Operation("OnPause", &BattleControlsHub::OnPause);
  type.Operation("OnFastForward", &BattleControlsHub::OnFastForward);
  type.Operation("OnAuto", &BattleControlsHub::OnAuto);
}

void BattleControlsHub::Show() {
  OstrelApp::Instance()->GetUIManager().Show(UIKey, {}, static_cast<int32_t>(UIGroupStack::ShowFlag::Overlay),
                                             UILayerEnums::DefaultHUDLayer);
}

void BattleControlsHub::OnEnter(int32_t, const std::any&) {
  for (const Ref<BattleControlsButtonHub>& button : Buttons) button->Setup();
}

void BattleControlsHub::OnExit(int32_t) {
  for (const Ref<BattleControlsButtonHub>& button : Buttons) button->Teardown();
}

void BattleControlsHub::OnPause() {
  Controller().BattleControlToggle(BattleControl::Pause);
}

void BattleControlsHub::OnFastForward() {
  Controller().BattleControlToggle(BattleControl::FastForward);
}

void BattleControlsHub::OnAuto() {
  Controller().BattleControlToggle(BattleControl::Auto);
}
