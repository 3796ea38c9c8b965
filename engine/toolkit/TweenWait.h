#pragma once

#include "engine/toolkit/Tween.h"

// Does nothing for a while, as a step in a sequence of tweens.
class TweenWait final : public Tween {
 public:
  static void Describe(Type<TweenWait>& type) { type.Base<Tween>(); }
  static TweenWait& Begin(Object& object, float duration) { return Run(Ready<TweenWait>(object, duration)); }

 protected:
  void Update(float, bool) override {}
};
