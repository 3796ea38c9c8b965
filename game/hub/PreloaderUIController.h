#pragma once

// The key of a screen that can cover the hub while it loads.
struct PreloaderUIController {
  static constexpr const char* UIKey = "skyholm.preload";
};
