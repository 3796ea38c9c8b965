#pragma once

#include "engine/toolkit/Widget.h"

// Tells what one or two fingers did on it in their last step, in pixels. The mouse counts as one.
class UIGestureListener final : public Widget {
 public:
  static void Describe(Type<UIGestureListener>& type);

  bool Active = false;  // a drag is going on
  Vec2 Drag = Vec2(0);  // of one finger
  Vec2 Pan = Vec2(0);   // of the point between two
  float Pinch = 0;      // apart is above 0
  float Rotate = 0;     // clockwise is above 0
  float Wheel = 0;      // notches of the mouse's, until somebody takes them back

  void OnDragStart() { Active = true; }
  void OnDragEnd() { Active = false; }
  void OnDrag(Vec2 delta);
  void OnScroll(float notches) { Wheel += notches; }
};
