#include "engine/toolkit/Toggle.h"

#include "engine/toolkit/Tweens.h"

static const Json::Registered<Toggle> registered;

Ref<Toggle> Toggle::current;

namespace {

std::vector<Toggle*> toggles;  // those that are active in the scene

void Fade(const Ref<Widget>& widget, float alpha, bool atOnce) {
  if (widget) TweenAlpha::Begin(widget->Owner(), atOnce || !widget->Owner().Active() ? 0 : 0.15f, alpha);
}

}  // namespace

void Toggle::Describe(Type<Toggle>& type) {
  type.Base<Component>();
  type.Field("value", &Toggle::_value);
  type.Field("group", &Toggle::group);
  type.Field("canBeNone", &Toggle::canBeNone);
  type.Field("instantly", &Toggle::instantly);
  type.Field("activeSprite", &Toggle::activeSprite);
  type.Field("inactiveSprite", &Toggle::inactiveSprite);
  type.Field("onChange", &Toggle::onChange);
  type.Operation("OnClick", &Toggle::OnClick);
}

void Toggle::OnCreated() {
  Show(true);
}

void Toggle::OnSwitchedOn() {
  toggles.push_back(this);
}

void Toggle::OnSwitchedOff() {
  std::erase(toggles, this);
}

void Toggle::OnClick() {
  if (!Enabled()) return;
  if (_value && group != 0 && !canBeNone) return;
  SetValue(!_value);
}

void Toggle::Show(bool atOnce) {
  Fade(activeSprite, _value ? 1.0f : 0.0f, atOnce);
  Fade(inactiveSprite, _value ? 0.0f : 1.0f, atOnce);
}

void Toggle::SetValue(bool value) {
  if (value == _value) return;
  _value = value;
  Show(instantly);
  if (value && group != 0) {
    for (Toggle* other : std::vector(toggles)) {
      if (other != this && other->group == group) other->SetValue(false);
    }
  }
  if (!value && group != 0 && !canBeNone) return;
  const Ref<Toggle> before = std::exchange(current, this);
  onChange.Run();
  current = before;
}
