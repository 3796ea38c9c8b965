#pragma once

#include "engine/objects/Handlers.h"
#include "game/data/records/Currency.h"
#include "game/ui/kit/icons/SmartUITextureIcon.h"
#include "game/ui/kit/widgets/UIButton.h"

class Label;

struct CurrencyButtonOptions {
  int32_t overrideAmountToUse = -1;        // counts in place of what the player has
  bool showInvalidClickMessage = true;     // a click without the means says what is missing
  std::vector<Currency> oldCurrency = {};  // the price before a sale
  bool currencyPrompt = false;             // it stays on without the means, and leads to where they are had
  bool allowFreeText = true;               // in place of a price of 0
  Action<> preOnClick = {};
};

// Shows what something costs, and is gray while the player cannot pay it. The handlers that the layout gave
// its button run only for a player who can. Without a button it is a price tag.
class CurrencyButton final : public Component {
 public:
  static void Describe(Type<CurrencyButton>& type);

  Ref<Label> cost;
  Ref<Label> text;  // the caption

  // All costs must be met. The first is shown, and the second if the layout has a place for it. An empty list
  // is free; without any list it is off.
  void UpdateCurrency(const std::optional<std::vector<Currency>>& currency, const std::string& displayText,
                      const std::string& analyticsSt1 = "", const std::string& analyticsSt2 = "",
                      const CurrencyButtonOptions& options = {});
  // A price in real money, as the store of the device writes it.
  void UpdatePremiumCurrency(const std::string& localizedPrice, const std::string& displayText);

  const std::vector<Currency>& Costs() const { return _costs; }
  bool IsValid() const;  // the player can pay
  void ClickHandler();
  // store/Shortfall.cpp
  static void PromptFor(const Currency& missing);  // leads to where it is had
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

  // As the layout had it.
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
