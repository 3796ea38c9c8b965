#pragma once

#include "engine/input/Input.h"
#include "engine/objects/Object.h"

// Plays with a gamepad. The cross and the left stick move the selection among all that a finger could click,
// or move the selected slider; the right stick scrolls; A is a finger on what is selected.
class PadSelection {
 public:
  // Returns that finger while there is one.
  static std::optional<Finger> Update();
  static bool CanBeTouched(const Object& object);  // in its middle, by a finger
  static void Reset();
};
