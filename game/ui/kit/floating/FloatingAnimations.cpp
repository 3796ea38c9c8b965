#include "game/ui/kit/floating/FloatingAnimations.h"

#include "engine/base/Random.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/TweenWait.h"
#include "engine/toolkit/Tweens.h"

static const Json::Registered<BounceAnimation> registeredBounce;
static const Json::Registered<FloatDownAnimation> registeredFloatDown;
static const Json::Registered<FloatUpAnimation> registeredFloatUp;
static const Json::Registered<PulseAnimation> registeredPulse;
static const Json::Registered<ShakeAnimation> registeredShake;

namespace {

Tween& Eased(Tween& tween, TweenMethod method) {
  tween.method = method;
  return tween;
}

}  // namespace

void FloatingAnimation::Setup(const Ref<IFloater>& controller, Object& container, float speed) {
  _controller = controller;
  _target = &container;
  _speed = speed;
  Begin();
}

// One chain may end the animation while another is still running.
void FloatingAnimation::After(Tween& tween, Action<> step) {
  const Action<> next(this, [this, step] {
    if (_target) step();
  });
  tween.Enabled() ? tween.onFinished.AddOnce(next) : next();
}

void FloatingAnimation::FadeWidgets(float seconds) {
  for (const Ref<Widget>& widget : _target->GetAllInTree<Widget>()) {
    Eased(TweenAlpha::Begin(widget->Owner(), seconds, 0), TweenMethod::EaseOut);
  }
}

void FloatingAnimation::FadeInPlace(float seconds) {
  FadeWidgets(seconds);
  After(TweenPosition::Begin(*_target, seconds, _target->LocalPosition()), &FloatingAnimation::OnCleanup);
}

void FloatingAnimation::OnCleanup() {
  _target = nullptr;
  if (const Ref<IFloater> controller = std::exchange(_controller, nullptr)) controller->OnAnimationEnd();
}

// --- bouncing

void BounceAnimation::Begin() {
  _target->SetLocalScale(Vec3(0.5f));
  After(TweenScale::Begin(*_target, 2 * bounceDuration, Vec3(1.2f)), &BounceAnimation::ScaleDown);
  Bounce();
}

void BounceAnimation::ScaleDown() {
  TweenScale::Begin(*_target, duration, Vec3(1));
}

void BounceAnimation::Bounce() {
  const bool first = _bounceCount == 0;
  const Vec3 top(0, first ? bounceMagnitude : bounceMagnitude * 0.125f, 0);
  After(TweenPosition::Begin(*_target, first ? bounceDuration : bounceDuration / 3, top),
        &BounceAnimation::BounceEnd);
}

void BounceAnimation::BounceEnd() {
  const bool first = _bounceCount++ == 0;
  if (_bounceCount >= numBounces) return OnWait();
  After(TweenPosition::Begin(*_target, first ? bounceDuration : bounceDuration / 3, Vec3(0)),
        &BounceAnimation::Bounce);
}

void BounceAnimation::OnWait() {
  After(TweenWait::Begin(*_target, waitDuration / _speed), &BounceAnimation::OnFadeStart);
  After(Eased(TweenPosition::Begin(*_target, 2, {0, -70, 0}), TweenMethod::EaseOut),
        &BounceAnimation::OnCleanup);
}

void BounceAnimation::OnFadeStart() {
  FadeWidgets((duration - bounceDuration * static_cast<float>(numBounces)) / _speed);
}

// --- floating

void FloatDownAnimation::Begin() {
  After(TweenAlpha::Begin(*_target, (duration - fadeTime) / _speed, 1), &FloatDownAnimation::OnFadeStart);
  _target->SetLocalScale(Vec3(0));
  After(TweenScale::Begin(*_target, bounceDuration / _speed, Vec3(1)), &FloatDownAnimation::OnBouncingDone);
}

void FloatDownAnimation::OnBouncingDone() {
  const float seconds = (duration - 2 * bounceDuration * static_cast<float>(numBounces)) / _speed;
  After(Eased(TweenPosition::Begin(*_target, seconds, GetEndPos()), TweenMethod::EaseIn),
        &FloatDownAnimation::OnCleanup);
}

// --- pulsing

void PulseAnimation::Bounce() {
  const float scale = 1 + (bounceMagnitude - 1) / static_cast<float>(++_bounceCount);
  After(TweenScale::Begin(*_target, bounceDuration / _speed, Vec3(scale)), &PulseAnimation::BounceEnd);
}

void PulseAnimation::BounceEnd() {
  After(TweenScale::Begin(*_target, bounceDuration / _speed, Vec3(1)),
        _bounceCount < numBounces ? &PulseAnimation::Bounce : &PulseAnimation::OnFadeStart);
}

void PulseAnimation::OnFadeStart() {
  FadeInPlace((duration - bounceDuration * static_cast<float>(numBounces)) / _speed);
}

// --- shaking

void ShakeAnimation::Shake() {
  const Vec3 direction{Random::Value(), Random::Value(), 0};
  const float reach =
      shakeMagnitude * (1 - static_cast<float>(_shakeCount++) / static_cast<float>(std::max(1, numShakes)));
  if (const Ref<Label> label = _controller ? _controller->FloatingLabel() : nullptr) {
    TweenPosition::Begin(label->Owner(), duration,
                         label->Owner().LocalPosition() - Vec3(0, floatDownDelta, 0));
  }
  After(TweenPosition::Begin(*_target, shakeDuration / _speed, direction * reach),
        _shakeCount < numShakes ? &ShakeAnimation::Shake : &ShakeAnimation::OnFadeStart);
}

void ShakeAnimation::OnFadeStart() {
  FadeInPlace((duration - shakeDuration * static_cast<float>(numShakes)) / _speed);
}
