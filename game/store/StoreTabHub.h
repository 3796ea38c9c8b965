#pragma once

#include "game/cellar/Fields.h"
#include "game/store/StoreOffer.h"

class Grid;
class Label;
class RefreshSectionStoreManager;
class ScrollView;
class StoreCellManager;
class UIButton;
class UITopBarHub;

// One tab of the store, with its offers as cards in a strip that scrolls.
class StoreTabHub final : public Component {
 public:
  static void Describe(Type<StoreTabHub>& type);

  StoreProductType storeProductType = StoreProductType::None;

  void Show(const std::string& productName, const Ref<UITopBarHub>& topbar);  // scrolls to that offer
  void Hide();
  void Teardown();
  void ForceRebuild();

  void OnMoreButtonPressed();
  void OnFrame() override;

 private:
  void Refresh(const std::string& productName);
  void ArrangeStrip();
  void ShiftMoreButton();
  void MoreButtonUnlock();

  TextId visibleName;
  std::vector<std::string> topBarCurrency;
  Ref<Grid> cardGrid;
  Ref<ScrollView> cardScrollView;
  Ref<StoreCellManager> cardManager;
  Ref<RefreshSectionStoreManager> RefreshSection;  // only some tabs have drawn offers
  Ref<UIButton> moreButton;
  Ref<Label> moreButtonLabel;
  Ref<Object> empty;  // shown if there are no offers

  bool _moreFacingLeft = false;            // the strip is at its end, and the button leads back
  bool _shouldCalculateScrollPos = false;  // not all cards fit on the screen
  bool _moreButtonMoving = false;
};
