#pragma once

#include "game/ui/framework/UIElement.h"

// Tells the player that there is a newer version of the game. Uses the layer of the pop-ups.
class GatewayUpgradePopupController final : public UIElement {
 public:
  static constexpr std::string_view UIKey = "gatewaypopup";
  static void Describe(Type<GatewayUpgradePopupController>& type);

  void OnCloseButton();
};
