#pragma once

#include "engine/base/Action.h"

// What the user interface has to say about itself, for a tool that wants to show it.
struct UISystemLog {
  static inline Action<const std::string&> onLog;

  static void Print(const std::string& text) { onLog(text); }
  static void PrintError(const std::string& text);  // into the game's log too
};
