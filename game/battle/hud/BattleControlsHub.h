#pragma once

#include "game/battle/hud/BattleUIController.h"
#include "game/cellar/Fields.h"
#include "game/ui/framework/UIElement.h"

class Sprite;
class UIButton;

// The button of one switch. It is lit while the switch is on, no matter what has turned it on.
class BattleControlsButtonHub final : public Component {
 public:
  static void Describe(Type<BattleControlsButtonHub>& type);

  void Setup();
  void Teardown() { _heard.End(); }

 private:
  void Toggle(bool on);

  Ref<UIButton> bgSprite;
  Ref<Sprite> iconSprite;
  SpriteId BgOnSpriteName, BgOffSpriteName;
  Color IconOnColor;
  BattleUIController::BattleControl ControlType = BattleUIController::BattleControl::Auto;
  Listening _heard;
};

// The switches in the corner of a battle. The back key pauses.
class BattleControlsHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "battle.controls";
  static void Describe(Type<BattleControlsHub>& type);

  static void Show();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override { OnPause(); }

  // --- bound to the buttons in the layout
  void OnPause();
  void OnFastForward();
  void OnAuto();

 private:
  std::vector<Ref<BattleControlsButtonHub>> Buttons;
};
