#pragma once

#include "engine/base/Action.h"

enum class LogKind { Log, Warning, Error, Exception };

// The engine's only log. Listeners get every line. Meanwhile they may log, and be added or removed.
class Log {
 public:
  static void Write(const std::string& text) { Add(LogKind::Log, text); }
  static void Warning(const std::string& text) { Add(LogKind::Warning, text); }
  static void Error(const std::string& text) { Add(LogKind::Error, text); }
  // Call this inside a catch block. It logs what was thrown, and where it was caught.
  static void CurrentException(const std::string& where);

  using Listener = Action<const std::string&, const std::string&, LogKind>;  // text, stack text, kind
  static void Listen(Listener listener);
  static void Unlisten(const Listener& listener);

  static void Add(LogKind kind, const std::string& text, const std::string& stack = "");
  static void SetPrinted(bool printed);  // to standard error; off in tests that expect errors
};

// Calls code that is not the engine's own. If it throws, the exception is logged, and the caller goes on.
template <class F, class W>
void Guarded(F&& function, W&& where) {
  try {
    function();
  } catch (...) {
    Log::CurrentException(where());
  }
}
