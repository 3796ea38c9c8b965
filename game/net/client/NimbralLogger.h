#pragma once

#include "engine/base/Log.h"

// Writes to the engine's log for the client of the online services.
struct NimbralLogger {
  static void Info(const std::string& message) { Log::Write(message); }
  static void Debug(const std::string& message) { Log::Write(message); }
  static void Warn(const std::string& message) { Log::Warning(message); }
  static void Error(const std::string& message) { Log::Error(message); }
  static void Exception(const std::exception& exception) { Log::Add(LogKind::Exception, exception.what()); }

  // These write the message only if the test fails.
  static void Assert(bool test, const std::string& message) {
    if (!test) Error(message);
  }
  static void AssertWarn(bool test, const std::string& message) {
    if (!test) Warn(message);
  }
};
