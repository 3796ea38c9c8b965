#pragma once

#include "game/cellar/Listening.h"
#include "game/store/StoreOffer.h"
#include "game/ui/framework/UIElement.h"

class CurrencyButton;
class Grid;
class Label;
class RewardShelf;
class SmartUITexture;
class UITopBarHub;
class Widget;

// Shows what a parcel may contain, shelf by shelf, before the player buys it.
class GachaDropInfoHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "gachaDropInfo";
  static void Describe(Type<GachaDropInfoHub>& type);
  static void Show(const std::string& productID);

  void OnPurchaseClicked();
  void OnLootBoxComplianceClicked();

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnBack() override;
  void OnFrame() override;

 private:
  struct Shelf {
    Ref<Object> root;
    Ref<Label> caption;
    Ref<RewardShelf> rewards;
    static void Describe(Type<Shelf>& type);
  };

  void Listen();
  void TakeOffer(const std::string& id);
  void ShowOffer();
  void AskWhatIsInside();
  void populateRewards(const Json::Value& lootTables);
  void UpdateCurrencyButton();
  void ShowTime();
  bool IsForSale() const;

  Ref<Label> BundleLabel, DescriptionLabel, TextLabel, SalesTextLabel, TimeLabel;
  Ref<SmartUITexture> picture;
  Ref<CurrencyButton> buyButton;
  Ref<Widget> SoldOutLabel;
  Ref<Object> lookInPanel;
  Ref<Grid> shelfGrid;
  std::vector<Shelf> shelves;

  Ref<UITopBarHub> _topBar;
  Offer _offer;  // null if it does not exist any more
  int64_t _endTime = 0, _shownRemaining = -1;
  bool _hasAskedForPrice = false;
  Listening _heard;
};
