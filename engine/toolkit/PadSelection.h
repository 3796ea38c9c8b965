#pragma once

// Moves the selection from button to button with a gamepad, and presses what is selected.
class PadSelection {
 public:
  static void Update();
};
