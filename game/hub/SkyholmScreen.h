#pragma once

#include "game/ui/framework/UIElement.h"

// The screen over the hub, as rooms and features see it. Its contents are in the folder screen/.
class SkyholmScreen : public UIElement {
 public:
  static constexpr const char* UIKey = "skyholm.ui";
  static constexpr EventName<> SkyholmUICreatedEvent{"SkyholmUICreated"};
  static constexpr EventName<> SkyholmUIRemovedEvent{"SkyholmUIRemoved"};

  static Ref<SkyholmScreen> Current();  // null while none is open
};
