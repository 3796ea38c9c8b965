#pragma once

#include "engine/input/Input.h"
#include "engine/objects/Object.h"

// Controls the screens with a gamepad. The cross and the left stick select anything that a finger could
// click, or move the selected slider. The right stick scrolls. A acts as a finger on the selected object.
class PadSelection {
 public:
  // Returns that finger while A is pressed.
  static std::optional<Finger> Update();
  static bool CanBeTouched(const Object& object);  // in its middle, by a finger
  static void Reset();
};
