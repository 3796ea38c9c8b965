#pragma once

#include "engine/objects/Object.h"

// Beside a button: makes something shrink while it is pressed.
class ButtonScale final : public Component {
 public:
  static void Describe(Type<ButtonScale>& type);

  float pressed = 0.94f;  // of its usual size
  float duration = 0.1f;

  // The object that shrinks: its own, unless the layout names another; null ends the effect.
  Ref<Object> TweenTarget() const { return _tweenTarget; }
  void SetTweenTarget(Ref<Object> target);

  void OnPress(bool down);

  void OnCreated() override;
  void OnSwitchedOff() override { Release(0); }

 private:
  void Release(float seconds);

  Ref<Object> _tweenTarget;
  bool _targetSet = false;
  std::optional<Vec3> _usualScale;  // set by the first press
};
