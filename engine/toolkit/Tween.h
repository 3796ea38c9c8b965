#pragma once

#include "engine/base/Curve.h"
#include "engine/objects/Handlers.h"

JSON_ENUM(TweenMethod, Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut, SmoothStep, SmootherStep,
          QuadIn, QuadOut, QuadInOut, CubicIn, CubicOut, CubicInOut, Curve);
JSON_ENUM(TweenStyle, Once, Loop, PingPong);

// Changes something about its object over time. An object has one tween of each kind and group: starting
// another one takes over the present one, from its current state. Tweens in layouts play by themselves unless
// they are off.
//
// Each kind derives from this class, applies a factor between 0 and 1 in Update, and has a Begin:
//
//   TweenPosition& TweenPosition::Begin(Object& object, float duration, Vec3 to) {
//     TweenPosition& tween = Ready<TweenPosition>(object, duration);
//     tween.from = object.LocalPosition();
//     tween.to = to;
//     return Run(tween);
//   }
class Tween : public Component {
 public:
  static void Describe(Type<Tween>& type);

  float duration = 1, delay = 0;
  int32_t tweenGroup = 0;
  TweenMethod method = TweenMethod::Linear;
  Curve curve;  // used when the method is Curve
  TweenStyle style = TweenStyle::Once;
  bool ignoreTimeScale = true;
  // Runs after the tween has switched itself off, so it may start the tween again.
  Handlers onFinished;

  void Play(bool forward);
  void PlayForward() { Play(true); }
  void PlayBackward() { Play(false); }
  void Toggle();  // changes the direction, and plays
  // Shows the beginning, or the end if it plays backward. The next play begins there, too, in either
  // direction.
  void ResetToBeginning();
  // Shows the state at a factor between 0 and 1, after applying the method.
  void Sample(float factor, bool finished);
  bool Forward() const { return _forward; }

  virtual void SetStartToCurrent() {}
  virtual void SetEndToCurrent() {}

  void OnFirstFrame() override;
  void OnFrame() override;

 protected:
  virtual void Update(float factor, bool finished) = 0;

  // The object's tween of this kind and group 0, made if necessary. It is reset, but keeps its callbacks.
  template <class T>
  static T& Ready(Object& object, float duration);
  // Starts it. If the duration is 0, the end is shown and the callbacks have run when this returns.
  template <class T>
  static T& Run(T& tween) {
    tween.Start();
    return tween;
  }

 private:
  void Start();
  void Finish();
  void BeReady(float newDuration);

  float _factor = 0, _waited = 0;
  bool _forward = true;
  bool _atBeginning = false;
};

template <class T>
T& Tween::Ready(Object& object, float duration) {
  T* found = nullptr;
  for (const std::unique_ptr<Component>& component : object.Components()) {
    if (typeid(*component) != typeid(T) || static_cast<T&>(*component).tweenGroup != 0) continue;
    found = static_cast<T*>(component.get());
    break;
  }
  if (!found) found = &object.Add<T>();
  static_cast<Tween*>(found)->BeReady(duration);
  return *found;
}
