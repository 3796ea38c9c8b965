#include "engine/toolkit/Button.h"

#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Touch.h"
#include "engine/toolkit/Tweens.h"

static const Json::Registered<Button> registered;

Ref<Button> Button::current;

void Button::Describe(Type<Button>& type) {
  type.Base<Component>();
  type.Field("tweenTarget", &Button::_tweenTarget);
  type.Field("hover", &Button::hover);
  type.Field("pressed", &Button::pressed);
  type.Field("disabledColor", &Button::disabledColor);
  type.Field("fadeTime", &Button::fadeTime);
  type.Field("hoverSprite", &Button::hoverSprite);
  type.Field("pressedSprite", &Button::pressedSprite);
  type.Field("disabledSprite", &Button::disabledSprite);
  type.Field("pixelSnap", &Button::pixelSnap);
  type.Field("dragHighlight", &Button::dragHighlight);
  type.Field("onClick", &Button::onClick);
  type.Operation("OnHover", &Button::OnHover);
  type.Operation("OnPress", &Button::OnPress);
  type.Operation("OnClick", &Button::OnClick);
  type.Operation("OnSelect", &Button::OnSelect);
  type.Operation("OnDragOver", &Button::OnDragOver);
  type.Operation("OnDragOut", &Button::OnDragOut);
}

void Button::OnCreated() {
  LookUp();
  if (!IsEnabled()) SetState(ButtonState::Disabled, true);
}

// At the first need, since others may change a button before its own hook has run.
void Button::LookUp() {
  if (std::exchange(_lookedUp, true)) return;
  if (!_tweenTarget && !_targetSet) _tweenTarget = &Owner();
  if (!_tweenTarget) return;
  if (const Ref<Widget> widget = _tweenTarget->Get<Widget>()) _normalColor = widget->Tint();
  if (const Ref<Sprite> sprite = _tweenTarget->Get<Sprite>()) _normalSprite = sprite->SpriteName();
}

void Button::SetTweenTarget(Ref<Object> target) {
  _tweenTarget = std::move(target);
  _targetSet = true;
  _lookedUp = false;
  LookUp();
}

std::string Button::NormalSprite() {
  LookUp();
  return _normalSprite;
}

void Button::SetNormalSprite(std::string name) {
  LookUp();
  _normalSprite = std::move(name);
  if (_state == ButtonState::Normal) ShowSprite(_normalSprite);
}

Color Button::NormalColor() {
  LookUp();
  return _normalColor;
}

void Button::SetNormalColor(Color color) {
  LookUp();
  _normalColor = color;
  SetState(_state, true);
}

bool Button::IsEnabled() const {
  const Ref<BoxCollider> collider = Owner().Get<BoxCollider>();
  return Enabled() && collider && collider->Enabled();
}

void Button::SetIsEnabled(bool enabled) {
  if (const Ref<BoxCollider> collider = Owner().Get<BoxCollider>()) collider->SetEnabled(enabled);
  SetEnabled(enabled);
  SetState(enabled ? ButtonState::Normal : ButtonState::Disabled, false);
}

void Button::OnSwitchedOn() {
  SetState(IsEnabled() ? ButtonState::Normal : ButtonState::Disabled, true);
}

void Button::OnSwitchedOff() {
  SetState(Enabled() ? ButtonState::Normal : ButtonState::Disabled, true);
}

void Button::ShowSprite(const std::string& name) {
  const Ref<Sprite> sprite = _tweenTarget ? _tweenTarget->Get<Sprite>() : nullptr;
  if (!sprite) return;
  sprite->SetSpriteName(name.empty() ? _normalSprite : name);
  if (pixelSnap) sprite->MakePixelPerfect();
}

Color Button::ColorOf(ButtonState state) const {
  const Color& normal = _normalColor;
  const auto darker = [&](float by) { return Color{normal.r * by, normal.g * by, normal.b * by, normal.a}; };
  switch (state) {
    case ButtonState::Normal:
      return normal;
    case ButtonState::Hover:
      return hover.value_or(Lerp(normal, Color{1, 1, 1, normal.a}, 0.7f));
    case ButtonState::Pressed:
      return pressed.value_or(darker(0.75f));
    case ButtonState::Disabled:
      break;
  }
  Color faint = darker(0.7f);
  faint.a *= 0.65f;
  return disabledColor.value_or(faint);
}

void Button::SetState(ButtonState state, bool instantly) {
  LookUp();
  _state = state;
  if (!_tweenTarget) return;
  const std::string* sprites[] = {&_normalSprite, &hoverSprite, &pressedSprite, &disabledSprite};
  ShowSprite(*sprites[static_cast<size_t>(state)]);
  const Color color = ColorOf(state);
  const Ref<Widget> widget = _tweenTarget->Get<Widget>();
  if (!widget) return;
  if (instantly || !_tweenTarget->Active()) {
    if (const Ref<TweenColor> fading = _tweenTarget->Get<TweenColor>()) fading->SetEnabled(false);
    widget->SetTint(color);
  } else if (widget->Tint() != color) {
    TweenColor::Begin(*_tweenTarget, fadeTime, color);
  }
}

void Button::OnHover(bool over) {
  if (IsEnabled()) SetState(over ? ButtonState::Hover : ButtonState::Normal, false);
}

void Button::OnPress(bool down) {
  if (!IsEnabled()) return;
  if (down) return SetState(ButtonState::Pressed, false);
  SetState(Touch::Hovered() == &Owner() ? ButtonState::Hover : ButtonState::Normal, false);
}

void Button::OnSelect(bool selected) {
  if (Input::Scheme() == ControlScheme::Controller) OnHover(selected);
}

void Button::OnDragOver(Ref<Object> dragged) {
  if (IsEnabled() && (dragHighlight || dragged == &Owner())) SetState(ButtonState::Pressed, false);
}

void Button::OnDragOut(Ref<Object> dragged) {
  if (IsEnabled() && (dragHighlight || dragged == &Owner())) SetState(ButtonState::Normal, false);
}

void Button::OnClick() {
  if (!current && IsEnabled()) RunHandlers();
}

void Button::RunHandlers() {
  current = this;
  onClick.Run();
  current = nullptr;
}
