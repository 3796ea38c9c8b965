#pragma once

#include "json/Standard.h"

// Tells the developers about crashes, and which player had them. The built-in version writes to the log.
class CrashReporter {
 public:
  static void Start();
  static void SetUser(const std::string& identifier);
  static void SetKey(const std::string& name, const std::string& value);  // added to the report
};
