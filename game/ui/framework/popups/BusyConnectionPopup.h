#pragma once

#include "game/cellar/Listening.h"
#include "game/ui/framework/UIElement.h"

class Widget;

// Lies over everything while the game waits for its server. What takes less than a second shows nothing,
// but it takes every tap from the start.
class BusyConnectionPopup final : public UIElement {
 public:
  static constexpr std::string_view UIKey = "general.busyConnectionPopup";
  static void Describe(Type<BusyConnectionPopup>& type);

  void ShowNetworkConnectionError();

  void OnFirstFrame() override;

 private:
  Ref<Widget> scrim, spinnerLocation, connectionErrorContainer;
  Ref<Object> spinnerPrefab;
  bool _poorConnection = false;
  Listening _heard;
};
