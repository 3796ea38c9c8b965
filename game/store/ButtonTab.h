#pragma once

#include "game/cellar/Fields.h"
#include "game/store/StoreOffer.h"

class Label;
class StoreHub;
class UIButton;
class Widget;

// A button above the store that opens one of its tabs.
class ButtonTab final : public Component {
 public:
  static void Describe(Type<ButtonTab>& type);

  StoreProductType storeProductType = StoreProductType::None;

  void HandleClick();
  void SetOn(bool on);                     // whether its tab is open
  void SetBadge(const std::string& name);  // "" for none

  void OnFirstFrame() override;

 private:
  TextId visibleName;
  Ref<StoreHub> store;
  Ref<UIButton> button;
  Ref<Label> label, badgeLabel;
  Ref<Widget> selectedBackground, badgeTexture;
};
