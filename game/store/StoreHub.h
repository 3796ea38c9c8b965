#pragma once

#include "game/cellar/Listening.h"
#include "game/store/StoreOffer.h"
#include "game/ui/framework/UIElement.h"

class StoreTabHub;
class UITopBarHub;

// The store: everything that the server offers, with a tab for each kind. It keeps the open tab in its
// parameter, so that it comes back with it.
class StoreHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "store";
  static void Describe(Type<StoreHub>& type);

  static void Show(StoreProductType productType);
  static void Show(const Reward& reward);  // opens the tab that sells this
  // Scrolls to this offer.
  static void Show(const std::string& productName, StoreProductType productType = StoreProductType::None);

  void SwitchCategory(StoreProductType productType);

  void OnEnter(int32_t direction, const std::any& param) override;
  using UIElement::OnExit;
  void OnExit(int32_t direction) override;
  void OnBack() override;

 private:
  void OnOffersRefreshed();
  void ShowTabAgain();
  void Init();
  void PointOutFirstParcel() const;
  StoreProductType RequestedTab() const;
  void LoadCategory(const Ref<StoreTabHub>& tab, const std::string& productName);

  Ref<Object> waiting;  // shown until the offers are loaded

  Json::Value _args;
  std::vector<Ref<StoreTabHub>> _tabs;
  Ref<StoreTabHub> _currentTab;
  Ref<UITopBarHub> _topbarHub;
  Listening _heard;
};
