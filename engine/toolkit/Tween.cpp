#include "engine/toolkit/Tween.h"

#include <numbers>

#include "engine/base/Clock.h"

namespace {

float Bounce(float t) {
  if (t < 1 / 2.75f) return 7.5625f * t * t;
  const auto arc = [&t](float middle, float low) { return 7.5625f * (t - middle) * (t - middle) + low; };
  if (t < 2 / 2.75f) return arc(1.5f / 2.75f, 0.75f);
  if (t < 2.5f / 2.75f) return arc(2.25f / 2.75f, 0.9375f);
  return arc(2.625f / 2.75f, 0.984375f);
}

float Shaped(float t, TweenMethod method, const Curve& curve) {
  constexpr float pi = std::numbers::pi_v<float>;
  const float rest = 1 - t;
  switch (method) {
    case TweenMethod::Linear:
      return t;
    case TweenMethod::EaseIn:
      return 1 - std::cos(t * pi / 2);
    case TweenMethod::EaseOut:
      return std::sin(t * pi / 2);
    case TweenMethod::EaseInOut:
      return (1 - std::cos(t * pi)) / 2;
    case TweenMethod::BounceIn:
      return 1 - Bounce(rest);
    case TweenMethod::BounceOut:
      return Bounce(t);
    case TweenMethod::SmoothStep:
      return t * t * (3 - 2 * t);
    case TweenMethod::SmootherStep:
      return t * t * t * (t * (t * 6 - 15) + 10);
    case TweenMethod::QuadIn:
      return t * t;
    case TweenMethod::QuadOut:
      return 1 - rest * rest;
    case TweenMethod::QuadInOut:
      return t < 0.5f ? 2 * t * t : 1 - 2 * rest * rest;
    case TweenMethod::CubicIn:
      return t * t * t;
    case TweenMethod::CubicOut:
      return 1 - rest * rest * rest;
    case TweenMethod::CubicInOut:
      return t < 0.5f ? 4 * t * t * t : 1 - 4 * rest * rest * rest;
    case TweenMethod::Curve:
      return curve.Empty() ? t : curve.At(t);
  }
  return t;
}

}  // namespace

void Tween::Describe(Type<Tween>& type) {
  type.Base<Component>();
  type.Field("duration", &Tween::duration);
  type.Field("delay", &Tween::delay);
  type.Field("group", &Tween::tweenGroup);
  type.Field("method", &Tween::method);
  type.Field("curve", &Tween::curve);
  type.Field("style", &Tween::style);
  type.Field("ignoreTimeScale", &Tween::ignoreTimeScale);
  type.Field("onFinished", &Tween::onFinished);
  type.Operation("PlayForward", &Tween::PlayForward);
  type.Operation("PlayBackward", &Tween::PlayBackward);
  type.Operation("Toggle", &Tween::Toggle);
  type.Operation("ResetToBeginning", &Tween::ResetToBeginning);
}

void Tween::BeReady(float newDuration) {
  duration = newDuration;
  delay = 0;
  method = TweenMethod::Linear;
  style = TweenStyle::Once;
  _factor = _waited = 0;
  _forward = true;
}

void Tween::Start() {
  SetEnabled(true);
  if (duration > 0) return;
  _factor = 1;
  Finish();
}

void Tween::Finish() {
  Sample(_factor, true);
  SetEnabled(false);
  onFinished.Run();
}

void Tween::Play(bool forward) {
  if (std::exchange(_forward, forward) != forward && _atBeginning) ResetToBeginning();
  _waited = 0;
  SetEnabled(true);
}

void Tween::Toggle() {
  Play(_factor > 0 ? !_forward : true);
}

void Tween::ResetToBeginning() {
  _factor = _forward ? 0.0f : 1.0f;
  _waited = 0;
  _atBeginning = true;
  Sample(_factor, false);
}

void Tween::Sample(float factor, bool finished) {
  Update(Shaped(Clamp01(factor), method, curve), finished);
}

void Tween::OnFirstFrame() {
  if (delay <= 0) Sample(_factor, false);  // before anybody sees the object as it is in the layout
}

void Tween::OnFrame() {
  _atBeginning = false;
  float time = ignoreTimeScale ? Clock::UnscaledFrameTime() : Clock::FrameTime();
  if (_waited < delay) {
    _waited += time;
    if (_waited < delay) return;
    time = _waited - delay;
  }
  _factor += (duration > 0 ? time / duration : 1) * (_forward ? 1.0f : -1.0f);
  if (_factor < 0 || _factor > 1 || (style == TweenStyle::Once && _factor == (_forward ? 1 : 0))) {
    switch (style) {
      case TweenStyle::Once:
        _factor = Clamp01(_factor);
        return Finish();
      case TweenStyle::Loop:
        _factor -= std::floor(_factor);
        break;
      case TweenStyle::PingPong:
        // Forward and back together are 2 long.
        _factor = std::abs(std::fmod(_factor, 2.0f));
        if (_factor > 1) _factor = 2 - _factor;
        _forward = !_forward;
        break;
    }
  }
  Sample(_factor, false);
}
