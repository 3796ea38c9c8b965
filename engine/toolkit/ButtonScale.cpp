#include "engine/toolkit/ButtonScale.h"

#include "engine/toolkit/Tweens.h"

static const Json::Registered<ButtonScale> registered;

void ButtonScale::Describe(Type<ButtonScale>& type) {
  type.Base<Component>();
  type.Field("tweenTarget", &ButtonScale::_tweenTarget);
  type.Field("pressed", &ButtonScale::pressed);
  type.Field("duration", &ButtonScale::duration);
  type.Operation("OnPress", &ButtonScale::OnPress);
}

void ButtonScale::OnCreated() {
  if (!_tweenTarget && !_targetSet) _tweenTarget = &Owner();
}

void ButtonScale::SetTweenTarget(Ref<Object> target) {
  Release(0);
  _usualScale.reset();
  _tweenTarget = std::move(target);
  _targetSet = true;
}

void ButtonScale::OnPress(bool down) {
  if (!Enabled() || !_tweenTarget) return;
  if (!down) return Release(duration);
  if (!_usualScale) _usualScale = _tweenTarget->LocalScale();
  TweenScale::Begin(*_tweenTarget, duration, *_usualScale * pressed).method = TweenMethod::EaseOut;
}

void ButtonScale::Release(float seconds) {
  if (_tweenTarget && _usualScale) TweenScale::Begin(*_tweenTarget, seconds, *_usualScale);
}
