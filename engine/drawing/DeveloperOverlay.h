#pragma once

// While it is shown, components draw additional marks that help developers build scenes.
struct DeveloperOverlay {
  static inline bool shown = false;
};
