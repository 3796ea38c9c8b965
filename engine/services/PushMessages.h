#pragma once

#include "engine/base/Action.h"

// The way on which a server could reach this device at any time. The device's own gives it an address, and
// nobody writes there.
class PushMessages {
 public:
  // Answers in a later frame with {"success": "true", "token": ...}, as text.
  static void Register(Action<const std::string&> answer);
  static void ClearAll();  // what has been shown
};
