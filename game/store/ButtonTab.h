#pragma once

#include "game/cellar/Fields.h"
#include "game/store/StoreOffer.h"

class Label;
class StoreHub;
class UIButton;
class Widget;

// A button above the store that leads to one of its tabs.
class ButtonTab final : public Component {
 public:
  static void Describe(Type<ButtonTab>& type);

  StoreProductType storeProductType = StoreProductType::None;

  void HandleClick();
  void SetOn(bool on);                     // its tab is the one that shows
  void SetBadge(const std::string& name);  // "" for none

  void OnFirstFrame() override;

 private:
  TextId visibleName;
  Ref<StoreHub> store;
  Ref<UIButton> button;
  Ref<Label> label, badgeLabel;
  Ref<Widget> selectedBackground, badgeTexture;
};
