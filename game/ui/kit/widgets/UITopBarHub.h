#pragma once

#include "game/ui/framework/UIElement.h"

class CurrencyContainerController;
class Label;
class OstrelApp;
class Table;
class Widget;
struct Currency;
struct Reward;

// The bar at the top of most screens: the home button, the title, the currencies that matter there, and the
// options. A screen shows the one in the layer for the top bar, or contains one and enters it itself.
class UITopBarHub final : public UIElement {
 public:
  static constexpr std::string_view UIKey = "topbar";
  static constexpr int32_t CurrencyNumSoftMax = 5;  // as many as there is room for
  static void Describe(Type<UITopBarHub>& type);

  // Its parameters, passed as a shared pointer.
  struct UITopBarParams {
    std::string name = "";  // the title, not a text id
    bool includeNativeShare = false;
    std::vector<std::string> currencies = {};
    std::string characterProtoId = "";  // whose talent points are counted
    Action<> onBack = {};               // if set, there is a back button
  };

  // Replaces the present bar. The new one is removed with the screen. Null if it could not be made.
  static Ref<UITopBarHub> Show(UIElement& screen, UITopBarParams topBarParams);
  void Remove();

  std::shared_ptr<UITopBarParams> Params;  // null if it was entered without any
  Action<> OnHomePreFunction;              // before the home button leaves the screen

  void RebuildCurrencies(OstrelApp& app, const UITopBarParams& params);
  // Shows the currencies of this price and of these rewards, without duplicates.
  void ShowCurrenciesOf(const std::vector<Currency>& price, const std::vector<Reward>& rewards);
  Ref<Object> TryGetCurrencyTransform(std::string_view currency) const;  // its counter, or null
  void ForceUpdateCurrencyViews(std::string_view currencyType);

  void tweenInFromTop(float time);
  void hideInfo();

  void OnOptionsClicked();  // hub/WaysHome.cpp
  void OnHomeButtonClicked();
  void OnBackClicked() { Params->onBack(); }

  void OnEnter(int32_t direction, const std::any& param) override;

 private:
  void ShowBackButton();
  void AddCounter(OstrelApp& app, const std::string& currency, const std::string& characterProtoId);
  void AddNativeShareButtonIfNecessary(const OstrelApp& app);
  Ref<Object> AddToTable(const Object& original, const std::string& key);

  Ref<Label> topBarName;
  Ref<Table> CurrencyTable;
  Ref<CurrencyContainerController> CurrencyTemplate;
  Ref<Object> topBar, infoBar;
  Ref<Widget> backButton, homeButton;

  Vec3 _topBarDefaultPos = Vec3(0), _topBarTableDefaultPos = Vec3(0);
  std::map<std::string, Ref<Object>, std::less<>> _containers;
};
