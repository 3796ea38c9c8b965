#pragma once

#include "engine/toolkit/Slider.h"

// A slider whose foreground also shows how much of the content is visible.
class ScrollBar final : public Slider {
 public:
  static void Describe(Type<ScrollBar>& type);

  void SetBarSize(float size);

  void OnPress(bool down) override;
  void OnDrag(Vec2 movement) override;

 protected:
  void Redraw() override;

 private:
  float _barSize = 1;
  float _grip = 0;  // from the bar's middle to the finger, as a part of the whole
};
