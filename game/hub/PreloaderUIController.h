#pragma once

// The key of the screen that may stand before the hub while it loads.
struct PreloaderUIController {
  static constexpr const char* UIKey = "skyholm.preload";
};
