#include "game/battle/hud/BattleControlsHub.h"

#include "engine/toolkit/Sprite.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

const Json::Registered<BattleControlsButtonHub> registeredButton;
const Json::Registered<BattleControlsHub> registered;

using BattleControl = BattleUIController::BattleControl;

BattleUIController& Controller() {
  return App().GetBattleUIController();
}

}  // namespace

// --- a button

void BattleControlsButtonHub::Describe(Type<BattleControlsButtonHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(BattleControlsButtonHub, bgSprite, iconSprite, BgOnSpriteName, BgOffSpriteName, IconOnColor,
              ControlType);
}

void BattleControlsButtonHub::Setup() {
  const auto follow = [this](const BattleUIController::BattleControlEventData& change) {
    if (change.control == ControlType) Toggle(change.newState);
  };
  _heard.On(App().GetEventManager(), BattleUIController::BattleControlToggleEventName, {this, follow});
  Toggle(Controller().GetBattleControl(ControlType));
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
  App().GetUIManager().Show(UIKey, {}, static_cast<int32_t>(UIGroupStack::ShowFlag::Overlay),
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
