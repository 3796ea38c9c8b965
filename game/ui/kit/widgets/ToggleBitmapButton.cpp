#include "game/ui/kit/widgets/ToggleBitmapButton.h"

#include "engine/toolkit/Sprite.h"
#include "game/common/FrameworkUIHelpers.h"

static const Json::Registered<ToggleBitmapButton> registered;

void ToggleBitmapButton::Describe(Type<ToggleBitmapButton>& type) {
  type.Base<UIButton>();
  type.Field("normalSpriteRef", &ToggleBitmapButton::normalSpriteRef);
  type.Field("hoverSpriteRef", &ToggleBitmapButton::hoverSpriteRef);
  type.Field("pressedSpriteRef", &ToggleBitmapButton::pressedSpriteRef);
  type.Field("activeSpriteRef", &ToggleBitmapButton::activeSpriteRef);
  type.Field("disabledSpriteRef", &ToggleBitmapButton::disabledSpriteRef);
}

void ToggleBitmapButton::OnSwitchedOn() {
  UIButton::OnSwitchedOn();
  if (IsEnabled()) SetState(StoreTabButtonState::Normal);
}

void ToggleBitmapButton::SetState(StoreTabButtonState state) {
  const Ref<Sprite> sprites[] = {normalSpriteRef, hoverSpriteRef, pressedSpriteRef, activeSpriteRef,
                                 disabledSpriteRef};
  const Ref<Sprite>& wanted = sprites[static_cast<size_t>(state)];
  if (!wanted || (state == StoreTabButtonState::Hover && _shown != StoreTabButtonState::Normal)) return;
  for (const Ref<Sprite>& sprite : sprites) {
    SetShown(sprite, false);
  }
  wanted->Owner().SetActive(true);
  _shown = state;
}

void ToggleBitmapButton::OnHover(bool over) {
  if (!IsEnabled()) return;
  if (over) SetState(StoreTabButtonState::Hover);
  if (!over && _shown == StoreTabButtonState::Hover) SetState(StoreTabButtonState::Normal);
  UIButton::OnHover(over);
}

void ToggleBitmapButton::SetValue(bool value) {
  _value = value;
  SetState(value ? StoreTabButtonState::Active : StoreTabButtonState::Normal);
  if (IsEnabled()) RunHandlers();
}
