#pragma once

#include "engine/objects/Object.h"

// Takes a picture of the screen, keeps it, and says where.
class NativeShare final : public Component {
 public:
  static void Describe(Type<NativeShare>& type) { type.Base<Component>(); }

  void ShareScreenshot();

 private:
  Routine Capture();

  bool _isCapturing = false;
};
