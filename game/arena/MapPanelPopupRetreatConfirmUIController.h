#pragma once

#include "game/ui/framework/UIElement.h"

class Label;
class MapPanelPvPBaseUIController;

// Asks whether the player really wants to give up a node, and says for how long it will be closed.
class MapPanelPopupRetreatConfirmUIController final : public UIElement {
 public:
  static constexpr const char* UIKey = "retreat.confirm";
  static void Describe(Type<MapPanelPopupRetreatConfirmUIController>& type);

  void OnCancel() { Close(); }
  void OnRetreat();

  void OnEnter(int32_t direction, const std::any& param) override;
  void Close() override;

 private:
  Ref<Label> messageBody;
  Ref<MapPanelPvPBaseUIController> controller;  // the panel that has opened this
};
