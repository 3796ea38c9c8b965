#pragma once

#include "game/ui/kit/floating/IFloater.h"

class Tween;

// The ways in which texts float, each a chain of tweens. Times are in seconds, distances in units.
class FloatingAnimation : public Component, public IFloater::Animation {
 public:
  static void Describe(Type<FloatingAnimation>& type) { type.Base<Component>(); }

  void Setup(const Ref<IFloater>& controller, Object& container, float speed) final;

 protected:
  virtual void Begin() = 0;

  // Runs the next step after the tween, or at once if the tween had no time to run.
  template <class Self>
  void After(Tween& tween, void (Self::*step)()) {
    After(tween, Action<>(static_cast<Self*>(this), step));
  }
  void FadeWidgets(float seconds);
  void FadeInPlace(float seconds);  // and then ends the animation
  void OnCleanup();

  Ref<Object> _target;
  Ref<IFloater> _controller;
  float _speed = 1;

 private:
  void After(Tween& tween, Action<> step);
};

// Hops, and sinks while it fades.
class BounceAnimation final : public FloatingAnimation {
 public:
  static void Describe(Type<BounceAnimation>& type) { type.Base<FloatingAnimation>(); }

  float duration = 0.3f, bounceDuration = 0.08f, bounceMagnitude = 20, waitDuration = 1;
  int32_t numBounces = 2;

 private:
  void Begin() override;
  void ScaleDown();
  void Bounce();
  void BounceEnd();
  void OnWait();
  void OnFadeStart();

  int32_t _bounceCount = 0;
};

// Grows from nothing and falls.
class FloatDownAnimation : public FloatingAnimation {
 public:
  static void Describe(Type<FloatDownAnimation>& type) { type.Base<FloatingAnimation>(); }

  float downDistance = 80, duration = 1.1f, fadeTime = 0.3f, bounceDuration = 0.1f;
  int32_t numBounces = 1;

 protected:
  virtual Vec3 GetEndPos() const { return _target->LocalPosition() - Vec3(0, downDistance, 0); }

 private:
  void Begin() override;
  void OnBouncingDone();
  void OnFadeStart() { FadeWidgets(fadeTime); }
};

class FloatUpAnimation final : public FloatDownAnimation {
 public:
  static void Describe(Type<FloatUpAnimation>& type) { type.Base<FloatDownAnimation>(); }

  FloatUpAnimation() { downDistance = 50; }

 protected:
  Vec3 GetEndPos() const override { return _target->LocalPosition() + Vec3(0, downDistance, 0); }
};

// Grows several times, less each time, and fades where it is.
class PulseAnimation final : public FloatingAnimation {
 public:
  static void Describe(Type<PulseAnimation>& type) { type.Base<FloatingAnimation>(); }

  float duration = 2, bounceDuration = 0.1f, bounceMagnitude = 1.1f;
  int32_t numBounces = 1;

 private:
  void Begin() override { Bounce(); }
  void Bounce();
  void BounceEnd();
  void OnFadeStart();

  int32_t _bounceCount = 0;
};

// Trembles less and less while its text sinks.
class ShakeAnimation final : public FloatingAnimation {
 public:
  static void Describe(Type<ShakeAnimation>& type) { type.Base<FloatingAnimation>(); }

  float duration = 1.25f, shakeDuration = 0.05f, shakeMagnitude = 18, floatDownDelta = 60;
  int32_t numShakes = 12;

 private:
  void Begin() override { Shake(); }
  void Shake();
  void OnFadeStart();

  int32_t _shakeCount = 0;
};
