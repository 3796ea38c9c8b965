#pragma once

#include "engine/base/Action.h"

enum class LogKind { Log, Warning, Error, Exception };

// The engine's one log. Listeners hear every line; a listener may log, and listeners may come and go
// meanwhile.
class Log {
 public:
  static void Write(const std::string& text) { Add(LogKind::Log, text); }
  static void Warning(const std::string& text) { Add(LogKind::Warning, text); }
  static void Error(const std::string& text) { Add(LogKind::Error, text); }
  // Call it inside a catch block: names what was thrown, and where it was caught.
  static void CurrentException(const std::string& where);

  using Listener = Action<const std::string&, const std::string&, LogKind>;  // text, stack text, kind
  static void Listen(Listener listener);
  static void Unlisten(const Listener& listener);

  static void Add(LogKind kind, const std::string& text, const std::string& stack = "");
  static void SetPrinted(bool printed);  // to standard error; off in tests that expect errors
};

// Runs what the engine calls of others: an exception is logged, and the next one gets its turn.
template <class F, class W>
void Guarded(F&& function, W&& where) {
  try {
    function();
  } catch (...) {
    Log::CurrentException(where());
  }
}
