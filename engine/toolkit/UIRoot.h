#pragma once

#include "engine/drawing/Camera.h"

class Area;

// The root of all screens. Below it, one unit is about a pixel of a screen with 720 lines, whatever the real
// screen's size. In the world, the screen is 2 high.
class UIRoot final : public Component {
 public:
  static void Describe(Type<UIRoot>& type);

  // At least this many units fit on the screen.
  int32_t width = 1280, height = 720;

  static Ref<UIRoot> Find();  // the one that is on
  // What the screen shows, in units around its center.
  static Rect VisiblePart();
  // The same in the space of an object below the root.
  static Rect VisiblePart(const Object& in);
  // Moves an object just far enough to have an area on the screen, with this margin to the edges.
  static void KeepOnScreen(Object& moved, const Area& area, float margin);
  // Units for one pixel of the screen.
  static float PixelSize();

  void OnCreated() override;
  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 private:
  void Resize();
};
