#pragma once

#include "engine/objects/Object.h"

// Saves a picture of the screen, and tells the player where it is.
class NativeShare final : public Component {
 public:
  static void Describe(Type<NativeShare>& type) { type.Base<Component>(); }

  void ShareScreenshot();

 private:
  Routine Capture();

  bool _isCapturing = false;
};
