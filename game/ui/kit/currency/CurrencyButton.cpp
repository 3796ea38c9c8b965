#include "game/ui/kit/currency/CurrencyButton.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/cellar/Statistics.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/widgets/PulsingGlowSprite.h"

static const Json::Registered<CurrencyButton> registered;

namespace {

bool CanPay(const Currency& price) {
  return App().GetProfile().HasEnoughCurrency(price.Type, price.Value);
}

// A currency without a record has no icon.
void ShowIcon(SmartUITextureIcon& icon, const std::string& currency) {
  const auto proto =
      CurrencyPrototype::GetCurrency(App().GetCharacterAttributeIndex(), App().GetProtoDB(), currency);
  icon.SetSprite(proto ? std::string(proto->SpriteName) : "");
}

}  // namespace

void CurrencyButton::Describe(Type<CurrencyButton>& type) {
  type.Base<Component>();
  JSON_FIELDS(CurrencyButton, button, cost, icon, secondCost, secondIcon, noIconCostPosition, background,
              oldCost, newCost, oldIcon, newIcon, saleContainer, text);
}

// Not only called at creation, because a screen may fill a button that has never been switched on.
void CurrencyButton::RememberLayout() {
  if (std::exchange(_remembered, true)) return;
  _smartIcon = SmartUITextureIcon(icon);
  _smartSecondIcon = SmartUITextureIcon(secondIcon);
  _smartOldIcon = SmartUITextureIcon(oldIcon);
  _smartNewIcon = SmartUITextureIcon(newIcon);
  _withIconCostPosition = cost->Owner().LocalPosition();
  _buttonSound = Owner().GetInTree<UIButtonSound>(true);
  if (!button) return;
  if (!_buttonSound) _buttonSound = &button->Owner().Add<UIButtonSound>();
  _originalSound = _buttonSound->ClickSound;
  _originalOnClick = button->onClick;
}

// --- what it shows

void CurrencyButton::UpdateCurrency(const std::optional<std::vector<Currency>>& currency,
                                    const std::string& displayText, const std::string& analyticsSt1,
                                    const std::string& analyticsSt2, const CurrencyButtonOptions& options) {
  RememberLayout();
  if (button) {
    _buttonSound->ClickSound = _originalSound;
    button->onClick.Set(options.preOnClick);
    button->onClick.Add({this, &CurrencyButton::ClickHandler});
  }
  _analyticsSt1 = analyticsSt1;
  _analyticsSt2 = analyticsSt2;
  _costs = currency.value_or(std::vector<Currency>());
  _options = options;

  const bool isSale = !_costs.empty() && !options.oldCurrency.empty() && saleContainer;
  ShowPlainParts(!isSale);
  if (isSale) {
    ShowSale(options.oldCurrency.front(), _costs.front(), options.allowFreeText);
  } else if (!_costs.empty()) {
    ShowPrice(_costs.front(), options.allowFreeText);
  } else {
    cost->SetText("");
    _smartIcon.SetSprite("");
  }
  if (secondCost) ShowSecondPrice();
  SetEnableState(currency && (options.currencyPrompt || IsValid()));
  SetCostLabelPosition();
  if (text) text->SetText(displayText);
}

void CurrencyButton::UpdatePremiumCurrency(const std::string& localizedPrice,
                                           const std::string& displayText) {
  RememberLayout();
  ShowPlainParts(true);
  cost->SetText(localizedPrice);
  _smartIcon.SetSprite("");
  SetCostLabelPosition();
  if (text) text->SetText(displayText);
}

// Shows the plain price, or that of a sale instead.
void CurrencyButton::ShowPlainParts(bool shown) {
  cost->SetAlpha(shown);
  _smartIcon.SetAlpha(shown);
  SetShown(saleContainer, !shown);
}

void CurrencyButton::ShowPrice(const Currency& price, bool allowFreeText) {
  cost->SetText(price.Value < 1 && allowFreeText
                    ? T("tf_cost_free")
                    : FrameworkUIHelpers::LocalizePrice(App().GetLocalizationManager(), price.Value));
  ShowIcon(_smartIcon, price.Type);
}

void CurrencyButton::ShowSecondPrice() {
  const bool hasOne = _costs.size() > 1;
  secondCost->SetText(hasOne ? Culture::Format(_costs[1].Value) : "");
  hasOne ? ShowIcon(_smartSecondIcon, _costs[1].Type) : _smartSecondIcon.SetSprite("");
}

void CurrencyButton::ShowSale(const Currency& before, const Currency& price, bool allowFreeText) {
  oldCost->SetText(Culture::Format(before.Value));
  ShowIcon(_smartOldIcon, before.Type);
  newCost->SetText(price.Value < 1 && allowFreeText ? T("tf_cost_free") : Culture::Format(price.Value));
  ShowIcon(_smartNewIcon, price.Type);
}

void CurrencyButton::SetCostLabelPosition() {
  RememberLayout();
  const bool hasIcon = !_smartIcon.SpriteName().empty();
  cost->Owner().SetLocalPosition(hasIcon ? _withIconCostPosition : noIconCostPosition);
}

void CurrencyButton::SetEnableState(bool state, bool disableClick) {
  RememberLayout();
  if (background) background->SetDesaturated(!state);
  _smartIcon.SetDesaturatedValue(!state);
  _smartSecondIcon.SetDesaturatedValue(!state);
  if (button && disableClick) button->isClickEnabled = state;
}

bool CurrencyButton::IsEnableState() const {
  const Ref<Sprite> telling = background ? background : icon;
  return !telling || !telling->Desaturated();
}

void CurrencyButton::SetVisible(bool visible) {
  RememberLayout();
  _smartIcon.SetEnabledState(visible);
  _smartSecondIcon.SetEnabledState(visible);
  for (const Ref<Component>& part :
       std::initializer_list<Ref<Component>>{background, cost, secondCost, text, button}) {
    if (part) part->SetEnabled(visible);
  }
}

// --- a click

bool CurrencyButton::IsValid() const {
  const int32_t held = _options.overrideAmountToUse;
  return std::ranges::all_of(
      _costs, [held](const Currency& price) { return held == -1 ? CanPay(price) : held >= price.Value; });
}

void CurrencyButton::ClickHandler() {
  _buttonSound->ClickSound = _originalSound;
  if (IsValid()) return _originalOnClick.Run();
  if (button) button->SetTweenTarget(nullptr);
  ExplainShortfall();
  if (const Ref<PulsingGlowSprite> glow = Owner().GetInTree<PulsingGlowSprite>())
    glow->Owner().SetActive(false);
}

void CurrencyButton::ExplainShortfall() {
  for (const Currency& price : _costs) {
    if (CanPay(price)) continue;
    _buttonSound->ClickSound =
        price.Value < 1 ? UIButtonSound::Sound::None : UIButtonSound::Sound::OutOfEnergy;
    const bool saysSo = _options.showInvalidClickMessage && price.Value > 0;
    if (!saysSo && !_options.currencyPrompt) continue;

    Statistics::Current().InsufficientCurrency(_costs, _analyticsSt1, _analyticsSt2);
    return saysSo ? SayWhatIsMissing(price) : PromptFor(price);
  }
}
