#include "engine/toolkit/Button.h"

#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/TextureWidget.h"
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
  type.Field("hoverSprite2D", &Button::hoverSprite2D);
  type.Field("pressedSprite2D", &Button::pressedSprite2D);
  type.Field("disabledSprite2D", &Button::disabledSprite2D);
  type.Field("caption", &Button::caption);
  type.Field("disabledCaptionColor", &Button::disabledCaptionColor);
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

// Called when first needed, because other code may change a button before its own hooks have run.
void Button::LookUp() {
  if (std::exchange(_lookedUp, true)) return;
  if (!_tweenTarget && !_targetSet) _tweenTarget = &Owner();
  if (!_tweenTarget) return;
  if (const Ref<Widget> widget = _tweenTarget->Get<Widget>()) _normalColor = widget->Tint();
  if (const Ref<Sprite> sprite = _tweenTarget->Get<Sprite>())
    _normalSprite = _shownSprite = sprite->SpriteName();
  if (const Ref<TextureWidget> picture = _tweenTarget->Get<TextureWidget>())
    _normalSprite2D = picture->MainTexture();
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
  ShowPicture();
}

Ref<Texture> Button::NormalSprite2D() {
  LookUp();
  return _normalSprite2D;
}

void Button::SetNormalSprite2D(Ref<Texture> texture) {
  LookUp();
  _normalSprite2D = std::move(texture);
  ShowPicture();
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

// A state without a picture of its own shows the normal one.
void Button::ShowPicture() {
  if (!_tweenTarget) return;
  const auto state = static_cast<size_t>(_state);
  if (const Ref<Sprite> sprite = _tweenTarget->Get<Sprite>()) {
    const std::string& name =
        *std::array{&_normalSprite, &hoverSprite, &pressedSprite, &disabledSprite}[state];
    _shownSprite = name.empty() ? _normalSprite : name;
    sprite->SetSpriteName(_shownSprite);
    if (pixelSnap) sprite->MakePixelPerfect();
  } else if (const Ref<TextureWidget> picture = _tweenTarget->Get<TextureWidget>()) {
    const Ref<Texture> texture =
        std::array{_normalSprite2D, hoverSprite2D, pressedSprite2D, disabledSprite2D}[state];
    if (!texture && !_normalSprite2D) return;  // a widget that streams its texture sets it by itself
    picture->SetMainTexture(texture ? texture : _normalSprite2D);
    if (pixelSnap) picture->MakePixelPerfect();
  }
}

void Button::ShowCaption() {
  const bool off = _state == ButtonState::Disabled;
  if (!caption || off == _captionColor.has_value()) return;
  const Color color = _captionColor.value_or(disabledCaptionColor);
  _captionColor = off ? std::optional(caption->Tint()) : std::nullopt;
  caption->SetTint(color);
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
  // Other code may have set another picture since, for example to mark a row.
  const Ref<Sprite> sprite = _tweenTarget ? _tweenTarget->Get<Sprite>() : nullptr;
  if (sprite && sprite->SpriteName() != _shownSprite) _normalSprite = sprite->SpriteName();
  _state = state;
  ShowPicture();
  ShowCaption();
  const Ref<Widget> widget = _tweenTarget ? _tweenTarget->Get<Widget>() : nullptr;
  if (!widget) return;
  const Color color = ColorOf(state);
  if (!instantly && _tweenTarget->Active() && widget->Tint() != color) {
    TweenColor::Begin(*_tweenTarget, fadeTime, color);
    return;
  }
  if (const Ref<TweenColor> fading = _tweenTarget->Get<TweenColor>()) fading->SetEnabled(false);
  widget->SetTint(color);
}

void Button::OnHover(bool over) {
  if (IsEnabled()) SetState(over ? ButtonState::Hover : ButtonState::Normal, false);
}

void Button::OnPress(bool down) {
  if (!IsEnabled()) return;
  if (down) return SetState(ButtonState::Pressed, false);
  const Ref<Object> pointedAt =
      Input::Scheme() == ControlScheme::Controller ? Touch::Selected() : Touch::Hovered();
  SetState(pointedAt == &Owner() ? ButtonState::Hover : ButtonState::Normal, false);
}

void Button::OnSelect(bool selected) {
  if (Input::Scheme() == ControlScheme::Controller) return OnHover(selected);
  if (!selected && _state == ButtonState::Hover && Touch::Hovered() != &Owner()) OnHover(false);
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
