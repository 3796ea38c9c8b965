#pragma once

#include "engine/toolkit/ProgressBar.h"

// A progress bar that keeps a second value for its screen, but does not draw it.
class UIProgressBarAppend final : public ProgressBar {
 public:
  static void Describe(Type<UIProgressBarAppend>& type);

  float PreValue() const { return InSteps(_preValue); }
  void SetPreValue(float value) { _preValue = Clamp01(value); }

 private:
  float _preValue = 0;
};
