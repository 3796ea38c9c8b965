#pragma once

#include "engine/base/Log.h"

// Writes to the engine's log. Callers begin each message with a prefix such as "NetworkManager: ". Once the
// application is set up, an error or an exception opens a pop-up and is reported to the server, so log
// expected problems with Log or LogWarning.
class LoggingManager {
 public:
  static void Log(const std::string& message) { ::Log::Write(message); }
  static void LogWarning(const std::string& message) { ::Log::Warning(message); }
  static void LogError(const std::string& message) { ::Log::Error(message); }
  static void LogException(const std::exception& exception) {
    ::Log::Add(LogKind::Exception, exception.what());
  }
};
