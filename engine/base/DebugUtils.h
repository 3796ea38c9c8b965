#pragma once

#include <sstream>

#include "engine/base/Log.h"

// Checks for code under development. The parts of the message are put together only when the condition fails;
// null ones are left out.
class DebugUtils {
 public:
  // Throws std::runtime_error.
  template <class... Parts>
  static void Assert(bool condition, const Parts&... parts) {
    if (!condition) throw std::runtime_error(Text(parts...));
  }
  template <class... Parts>
  static void Warn(bool condition, const Parts&... parts) {
    if (!condition) Log::Warning(Text(parts...));
  }

 private:
  template <class... Parts>
  static std::string Text(const Parts&... parts) {
    std::ostringstream text;
    const auto add = [&text](const auto& part) {
      using Part = std::remove_cvref_t<decltype(part)>;
      if constexpr (std::is_pointer_v<Part>) {
        if (part) text << part;
      } else if constexpr (!std::is_null_pointer_v<Part>) {
        text << part;
      }
    };
    (add(parts), ...);
    return text.str();
  }
};
