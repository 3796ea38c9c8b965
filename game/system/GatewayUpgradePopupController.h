#pragma once

#include "game/ui/framework/UIElement.h"

// Says that a newer version of the game is there. It lies in the layer of the pop-ups.
class GatewayUpgradePopupController final : public UIElement {
 public:
  static constexpr std::string_view UIKey = "gatewaypopup";
  static void Describe(Type<GatewayUpgradePopupController>& type);

  void OnCloseButton();
};
