#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Widget.h"

JSON_ENUM(BarDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom);

// Shows a value between 0 and 1 by how much of its foreground is visible, and by where its thumb is.
class ProgressBar : public Component {
 public:
  static void Describe(Type<ProgressBar>& type);

  // The bar whose handlers are running.
  static Ref<ProgressBar> current;

  Ref<Widget> foreground, background;
  Ref<Object> thumb;
  Handlers onChange;

  float Value() const { return InSteps(_value); }
  virtual void SetValue(float value);  // clamped to 0 to 1
  int32_t NumberOfSteps() const { return _steps; }
  void SetNumberOfSteps(int32_t steps);  // values in between are rounded; 0 for any value
  BarDirection Direction() const { return _direction; }
  void SetDirection(BarDirection direction);
  bool Horizontal() const;

  void OnCreated() override;
  void OnLateFrame() override;

 protected:
  virtual void Redraw();
  float InSteps(float value) const;
  // The value that belongs to a place on the screen, 0 to 1.
  float ValueAt(Vec2 pixel) const;
  void RunHandlers();

 private:
  Ref<Widget> Track() const { return background ? background : foreground; }

  float _value = 0;
  uint32_t _trackChanges = 0;  // when the thumb was placed
  int32_t _steps = 0;
  BarDirection _direction = BarDirection::LeftToRight;
};
