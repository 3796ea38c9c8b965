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

// One stall of the store: its offers as cards, in a strip that can be pushed along.
class StoreTabHub final : public Component {
 public:
  static void Describe(Type<StoreTabHub>& type);

  StoreProductType storeProductType = StoreProductType::None;

  void Show(const std::string& productName, const Ref<UITopBarHub>& topbar);  // with that offer in the middle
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
  Ref<RefreshSectionStoreManager> RefreshSection;  // only some have drawn offers
  Ref<UIButton> moreButton;
  Ref<Label> moreButtonLabel;
  Ref<Object> empty;  // what it says when there is nothing

  bool _moreFacingLeft = false;            // the strip is at its end
  bool _shouldCalculateScrollPos = false;  // there is more than can be seen
  bool _moreButtonMoving = false;
};
