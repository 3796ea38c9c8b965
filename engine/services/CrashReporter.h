#pragma once

#include "json/Standard.h"

// Tells the developers of a crash, and whose it was. The device's own writes it into the log.
class CrashReporter {
 public:
  static void Start();
  static void SetUser(const std::string& identifier);
  static void SetKey(const std::string& name, const std::string& value);  // what else is told
};
