#pragma once

#include "game/ui/kit/widgets/UIButton.h"

class Sprite;

// A tab that is on or off, with its own picture for each state.
class ToggleBitmapButton final : public UIButton {
 public:
  JSON_MEMBER_ENUM(StoreTabButtonState, Normal, Hover, Pressed, Active, Disabled);
  static void Describe(Type<ToggleBitmapButton>& type);

  bool Value() const { return _value; }
  void SetValue(bool value);  // runs the handlers
  using UIButton::SetState;
  void SetState(StoreTabButtonState state);

  void OnHover(bool over) override;
  void OnClick() override { SetValue(!_value); }
  void OnSwitchedOn() override;

 private:
  Ref<Sprite> normalSpriteRef, hoverSpriteRef, pressedSpriteRef, activeSpriteRef, disabledSpriteRef;
  StoreTabButtonState _shown = StoreTabButtonState::Normal;
  bool _value = false;
};
