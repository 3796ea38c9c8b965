#pragma once

// While it is shown, components draw what helps those who build scenes.
struct DeveloperOverlay {
  static inline bool shown = false;
};
