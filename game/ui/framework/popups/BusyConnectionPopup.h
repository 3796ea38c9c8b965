#pragma once

#include "game/cellar/Listening.h"
#include "game/ui/framework/UIElement.h"

class Widget;

// Covers everything while the game waits for the server. It catches all taps from the start, but is invisible
// for the first second.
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
