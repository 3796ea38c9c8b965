#pragma once

#include "engine/toolkit/Widget.h"

// Reports the last movement of one or two fingers on it, in pixels. The mouse counts as one finger.
class UIGestureListener final : public Widget {
 public:
  static void Describe(Type<UIGestureListener>& type);

  bool Active = false;  // a drag is going on
  Vec2 Drag = Vec2(0);  // of one finger
  Vec2 Pan = Vec2(0);   // of the point between two
  float Pinch = 0;      // above 0 if they move apart
  float Rotate = 0;     // above 0 if clockwise
  float Wheel = 0;      // notches of the mouse wheel, added up until other code resets them

  void OnDragStart() { Active = true; }
  void OnDragEnd() { Active = false; }
  void OnDrag(Vec2 delta);
  void OnScroll(float notches) { Wheel += notches; }
};
