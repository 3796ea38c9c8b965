#pragma once

#include "engine/base/Action.h"

// Lets a server send messages to this device at any time. The built-in version has an address, but nobody
// sends anything there.
class PushMessages {
 public:
  // Answers in a later frame with {"success": "true", "token": ...}, as text.
  static void Register(Action<const std::string&> answer);
  static void ClearAll();  // removes the messages that are shown
};
