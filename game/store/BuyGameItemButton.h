#pragma once

#include "game/cellar/Event.h"
#include "game/store/InLinePurchaseCostData.h"

class Label;
class Sprite;
class UIButton;

// Buys the missing part of a material at once. The screen around it must ask the store for the price.
class BuyGameItemButton final : public Component, public IEventListener {
 public:
  static void Describe(Type<BuyGameItemButton>& type);

  void SetVisibility(bool visibility) { Owner().SetActive(visibility); }
  void SetEnableState(bool state);
  void OnBuyClicked();

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
  bool HandleEvent(const IEvent& event) override;

 private:
  void UpdateButton();

  Ref<UIButton> BuyButton;
  Ref<Label> Text, Cost;
  Ref<Sprite> Icon, BackGround;
  std::optional<InLinePurchaseCostData> _gameItemCost;  // once the server has sent it
};
