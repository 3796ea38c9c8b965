#pragma once

#include "game/ui/framework/UIElement.h"

// The screen over the hub, as far as rooms and features know of it. What stands on it is the affair of screen/.
class SkyholmScreen : public UIElement {
 public:
  static constexpr const char* UIKey = "skyholm.ui";
  static constexpr EventName<> SkyholmUICreatedEvent{"SkyholmUICreated"};
  static constexpr EventName<> SkyholmUIRemovedEvent{"SkyholmUIRemoved"};

  static Ref<SkyholmScreen> Current();  // null while none is open
};
