#pragma once

#include "engine/objects/Object.h"

// Beside a button: lets something give way under the finger.
class ButtonScale final : public Component {
 public:
  static void Describe(Type<ButtonScale>& type);

  float pressed = 0.94f;  // of its usual size
  float duration = 0.1f;

  // Its own object, unless the layout names another; null ends the effect.
  Ref<Object> TweenTarget() const { return _tweenTarget; }
  void SetTweenTarget(Ref<Object> target);

  void OnPress(bool down);

  void OnCreated() override;
  void OnSwitchedOff() override { Release(0); }

 private:
  void Release(float seconds);

  Ref<Object> _tweenTarget;
  bool _targetSet = false;
  std::optional<Vec3> _usualScale;  // from the first press on
};
