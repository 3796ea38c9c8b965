#pragma once

#include "engine/objects/Object.h"

class Widget;

// Makes the widget beside it fade in and out again and again.
class PulsingGlowSprite final : public Component {
 public:
  static void Describe(Type<PulsingGlowSprite>& type) { type.Base<Component>(); }

  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  Ref<Widget> _target;
  float _pulseTime = 0;
  float _middle = 0, _swing = 1, _speed = 0;  // of the alpha
};
