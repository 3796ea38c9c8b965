#pragma once

#include "engine/base/Action.h"

// Messages of the user interface about itself, for tools that show them.
struct UISystemLog {
  static inline Action<const std::string&> onLog;

  static void Print(const std::string& text) { onLog(text); }
  static void PrintError(const std::string& text);  // also to the game's log
};
