#pragma once

#include "json/Standard.h"

// Tells the developers of a crash, and whose it was. The device's own only notes it.
class CrashReporter {
 public:
  static void SetUser(const std::string& identifier);
};
