#pragma once

#include "engine/objects/Handlers.h"
#include "game/data/records/Currency.h"
#include "game/ui/kit/icons/SmartUITextureIcon.h"
#include "game/ui/kit/widgets/UIButton.h"

class Label;

struct CurrencyButtonOptions {
  int32_t overrideAmountToUse = -1;        // replaces the amount that the player has
  bool showInvalidClickMessage = true;     // if the player cannot pay, a click says what is missing
  std::vector<Currency> oldCurrency = {};  // the price before a sale
  bool currencyPrompt = false;             // if the player cannot pay, a tap leads to where to get more
  bool allowFreeText = true;               // shows "free" instead of a price of 0
  Action<> preOnClick = {};
};

// Shows what something costs, and is gray while the player cannot pay. The handlers that the layout gave its
// button run only if the player can pay. Without a button, this is just a price tag.
class CurrencyButton final : public Component {
 public:
  static void Describe(Type<CurrencyButton>& type);

  Ref<Label> cost;
  Ref<Label> text;  // the caption

  // The player must have enough for all costs. The first is shown, and the second if the layout has a place
  // for it. With an empty list it is free; without a list, the button is off.
  void UpdateCurrency(const std::optional<std::vector<Currency>>& currency, const std::string& displayText,
                      const std::string& analyticsSt1 = "", const std::string& analyticsSt2 = "",
                      const CurrencyButtonOptions& options = {});
  // A price in real money, as the store of the device writes it.
  void UpdatePremiumCurrency(const std::string& localizedPrice, const std::string& displayText);

  const std::vector<Currency>& Costs() const { return _costs; }
  bool IsValid() const;  // the player can pay
  void ClickHandler();
  // store/Shortfall.cpp
  static void PromptFor(const Currency& missing);  // leads to where to get more
  static void SayWhatIsMissing(const Currency& missing);

  void SetEnableState(bool state, bool disableClick = true);
  bool IsEnableState() const;
  void SetVisible(bool visible);
  void SetCostLabelPosition();

  void OnCreated() override { RememberLayout(); }

 private:
  void RememberLayout();
  void ShowPrice(const Currency& price, bool allowFreeText);
  void ShowSecondPrice();
  void ShowSale(const Currency& before, const Currency& price, bool allowFreeText);
  void ShowPlainParts(bool shown);
  void ExplainShortfall();

  Ref<UIButton> button;
  Ref<Sprite> background, icon;
  Vec3 noIconCostPosition = Vec3(0);
  Ref<Label> secondCost;
  Ref<Sprite> secondIcon;
  Ref<Widget> saleContainer;
  Ref<Label> oldCost, newCost;
  Ref<Sprite> oldIcon, newIcon;

  // The values from the layout.
  bool _remembered = false;
  Ref<UIButtonSound> _buttonSound;
  UIButtonSound::Sound _originalSound = UIButtonSound::Sound::Default;
  Handlers _originalOnClick;
  Vec3 _withIconCostPosition = Vec3(0);

  SmartUITextureIcon _smartIcon{nullptr}, _smartSecondIcon{nullptr}, _smartOldIcon{nullptr},
      _smartNewIcon{nullptr};
  std::vector<Currency> _costs;
  CurrencyButtonOptions _options;
  std::string _analyticsSt1, _analyticsSt2;
};
