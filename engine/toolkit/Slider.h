#pragma once

#include "engine/toolkit/ProgressBar.h"

// A progress bar that a finger moves. Its handlers are also run once when it starts.
class Slider : public ProgressBar {
 public:
  static void Describe(Type<Slider>& type);

  Handlers onDragFinished;

  // For a wheel or a gamepad: moves by the slider's steps, or by twentieths. This counts as a whole drag.
  void Step(float steps);

  virtual void OnPress(bool down);
  virtual void OnDrag(Vec2 movement);
  virtual void OnScroll(float amount);

  void OnFirstFrame() override;
};
