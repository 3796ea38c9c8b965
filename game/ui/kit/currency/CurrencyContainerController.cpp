#include "game/ui/kit/currency/CurrencyContainerController.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/profile/CurrencyRechargeManager.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/currency/CurrencyView.h"
#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"
#include "game/ui/kit/tooltips/TooltipHub.h"
#include "game/ui/kit/tweens/TweenValue.h"
#include "game/ui/kit/widgets/HoldButtonElement.h"

static const Json::Registered<CurrencyContainerController> registered;

namespace {

constexpr int32_t widthBesidesText = 53;
constexpr int32_t mostWidth = 160;  // beyond a few billions, the text shrinks, or it would cover the way back

int32_t WidthOf(char byte) {
  if ((byte & 0xC0) == 0x80) return 0;  // belongs to the character before it
  if (byte == ',' || byte == '.' || (byte & 0x80)) return 6;  // between thousands; some languages use a space
  if (byte == '1') return 10;
  if (byte == '7') return 12;
  return byte == '0' || byte == '4' || byte == '8' ? 16 : 14;
}

}  // namespace

void CurrencyContainerController::Describe(Type<CurrencyContainerController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(CurrencyContainerController, tickerUpdateTime, approximateStepsPerUpdate, minUpdateStep,
              maxUpdateStep, container, icon, label, bg, rechargeTimer, tooltip, table);
}

void CurrencyContainerController::OnEnter(int32_t, const std::any& param) {
  const auto& params = *Parameter::Require<std::shared_ptr<CurrencyContainerParams>>(param);
  SetCurrencyProto(params.currencyProto);
  SetAmount(params.amount, params.suppressAnimation);
  _characterProtoId = params.characterProtoId;
  const Ref<OstrelApp> app = OstrelApp::Instance();
  _rechargableCurrency =
      app && _currencyProto && app->GetCurrencyRechargeManager().TryGetRecharge(_currencyProto->TypeName);
}

void CurrencyContainerController::SetCurrencyProto(std::shared_ptr<const CurrencyPrototype> currencyProto) {
  _currencyProto = std::move(currencyProto);
  if (!_currencyProto || _currencyProto->SpriteName.empty()) return;
  if (!_smartIcon) _smartIcon.emplace(icon);
  _smartIcon->SetSprite(_currencyProto->SpriteName);
}

int64_t CurrencyContainerController::GetCurrencyAmount() const {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !_currencyProto) return 0;
  const std::string& currency = _currencyProto->TypeName;
  return CurrencyView::HeroAmount(currency, _characterProtoId)
      .value_or(app->GetProfile().GetCurrency(currency));
}

// --- the amount

void CurrencyContainerController::SetAmountWithMax(int64_t amount, int64_t max, bool suppressAnimation) {
  if (label) {
    if (max != 0) _maxAmount = max;
    const std::string suffix = max != 0 ? "/" + Culture::Format(max) : "";
    if (suppressAnimation) {
      if (const Ref<TweenValue> counting = label->Owner().Get<TweenValue>()) counting->SetEnabled(false);
      label->SetText(Culture::Format(amount) + suffix);
      FitText();  // at once, because this frame will be seen
    } else {
      CountTo(amount, suffix);
    }
    _previousAmount = amount;
  }
  if (bg) bg->UpdateAnchors();
}

void CurrencyContainerController::CountTo(int64_t amount, const std::string& suffix) {
  TweenValue& tween = TweenValue::Begin(label->Owner(), tickerUpdateTime, static_cast<float>(_previousAmount),
                                        static_cast<float>(amount));
  const int64_t step = (amount - _previousAmount) / std::max<int64_t>(approximateStepsPerUpdate, 1);
  tween.increment = static_cast<float>(std::min(maxUpdateStep, std::max(step, minUpdateStep)));
  tween.suffix = suffix;
  tween.method = TweenMethod::QuadOut;

  // The count uses floats, which cannot hold every large number.
  const Action<> showExactly(this, [this, text = Culture::Format(amount) + suffix] {
    label->SetText(text);
    if (table) table->Reposition();
  });
  tween.onFinished.Set(showExactly);
  if (tickerUpdateTime <= 0) showExactly();
}

// --- each frame

void CurrencyContainerController::OnFrame() {
  if (label && label->Text() != _lastText) FitText();
  if (rechargeTimer && _rechargableCurrency) {
    rechargeTimer->SetText(RechargeText(_previousAmount));  // the player's real amount is up to a second ahead
    rechargeTimer->Owner().SetActive(!rechargeTimer->Text().empty());
  }
  if (table && !std::exchange(_updated, true)) table->Reposition();
}

void CurrencyContainerController::FitText() {
  _lastText = label->Text();
  // In our font, a "1" is wider than the estimate, and amounts such as 11 would be smaller than others.
  const auto missing = static_cast<int32_t>(2 * std::ranges::count(_lastText, '1'));
  _lastWidth = std::clamp(calcWidth(_lastText) + missing, _lastWidth, mostWidth);
  label->SetWidth(_lastWidth);
  container->SetWidth(_lastWidth + widthBesidesText);
  _updated = false;
}

int32_t CurrencyContainerController::calcWidth(std::string_view text) {
  int32_t width = 0;
  for (const char byte : text) width += WidthOf(byte);
  return width;
}

std::string CurrencyContainerController::RechargeText(int64_t amount) const {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !_currencyProto || amount >= _maxAmount) return "";
  const int32_t seconds = app->GetProfile().GetCurrencyRechargeSeconds(_currencyProto->TypeName);
  return Helpers::PrettyPrintTimeString(seconds, false, true, true, true);
}

// --- the tooltip

void CurrencyContainerController::OnFirstFrame() {
  if (!tooltip) return;
  tooltip->tooltipDataDelegate = {this, &CurrencyContainerController::MakeTooltipData};
  if (_rechargableCurrency)
    tooltip->tooltipUpdateDelegate = {this, &CurrencyContainerController::UpdateTooltip};
  if (const auto hold = Owner().Get<HoldButtonElement>())
    hold->RegisterTapCallback({this, &CurrencyContainerController::OnClick});
}

std::shared_ptr<const TooltipData> CurrencyContainerController::MakeTooltipData() const {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !_currencyProto) return nullptr;
  const LocalizationManager& texts = app->GetLocalizationManager();
  const auto data = std::make_shared<TooltipData>();
  data->iconType = "Currency";
  data->iconID = _currencyProto->ProtoID;
  data->amount = GetCurrencyAmount();
  data->title = texts.T(_currencyProto->DisplayName);
  data->text = {texts.T(_currencyProto->Description)};
  if (_rechargableCurrency) data->text.push_back(" ");  // keeps a row for the time
  return data;
}

void CurrencyContainerController::UpdateTooltip(TooltipHub& shown) const {
  const std::string time = RechargeText(GetCurrencyAmount());
  shown.SetTextContent(1, time.empty() ? " " : time);
  shown.SetCurrencyCount(GetCurrencyAmount());
}
