#include "game/ui/kit/popups/TachyraAmountPopupHub.h"

#include "engine/toolkit/Label.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<TachyraAmountPopupHub> registered;

std::string TachyraAmountPopupData::ToString() const {
  return "[TachyraAmountPopupData title=" + title + ", content=" + content + ", buttonLabel=" + buttonLabel +
         ", maxAmount=" + std::to_string(maxAmount) + "]";
}

void TachyraAmountPopupHub::Describe(Type<TachyraAmountPopupHub>& type) {
  using Hub = TachyraAmountPopupHub;
  type.Base<PopupBehaviour>();
  JSON_FIELDS(Hub, title, content, buttonLabel, amountText, closeButton, nextButton, doubleNextButton,
              prevButton, doublePrevButton, costs);
  type.Operation("Next", &Hub::Next);
  type.Operation("Prev", &Hub::Prev);
  type.Operation("DoubleNext", &Hub::DoubleNext);
  type.Operation("DoublePrev", &Hub::DoublePrev);
  type.Operation("Tachyra", &Hub::Tachyra);
  type.Operation("Cancel", &Hub::Cancel);
  type.Operation("OnClickButton", &Hub::OnClickButton);
}

void TachyraAmountPopupHub::Setup(const PopupData& shown, bool permanent) {
  PopupBehaviour::Setup(shown, permanent);
  data = Expect<TachyraAmountPopupData>(shown);
  closeButton->SetActive(data != nullptr);
  if (!data) return;
  title->SetText(data->title);
  content->SetText(data->content);
  buttonLabel->SetText(data->buttonLabel);
  _currentAmount = data->maxAmount;
  UpdateButtonsStates();
}

void TachyraAmountPopupHub::Change(int32_t by) {
  if (!data) return;
  _currentAmount = std::clamp(_currentAmount + by, 1, std::max(data->maxAmount, 1));
  UpdateButtonsStates();
}

void TachyraAmountPopupHub::UpdateButtonsStates() {
  amountText->SetText(std::to_string(_currentAmount));
  nextButton->SetIsEnabled(_currentAmount < data->maxAmount);
  doubleNextButton->SetIsEnabled(_currentAmount < data->maxAmount);
  prevButton->SetIsEnabled(_currentAmount > 1);
  doublePrevButton->SetIsEnabled(_currentAmount > 1);
  UpdatePrices();
}

void TachyraAmountPopupHub::UpdatePrices() {
  for (size_t i = 0; i < costs.size(); ++i) {
    costs[i]->Owner().SetActive(i < data->costs.size());
    if (i >= data->costs.size()) continue;
    const Currency& ofOne = data->costs[i];
    const int64_t price =
        std::min<int64_t>(int64_t{ofOne.Value} * _currentAmount, std::numeric_limits<int32_t>::max());
    costs[i]->UpdateCurrency(std::vector<Currency>{{ofOne.Type, static_cast<int32_t>(price)}}, "");
  }
}

void TachyraAmountPopupHub::Answer(int32_t amount) {
  if (data) data->amountUpdateFnc(amount);
  Close();
}

void TachyraAmountPopupHub::OnClickButton() {
  if (data) Run(data->onClickButton);
}

void TachyraAmountPopupHub::OnEnterWithLayer(int32_t direction, const std::any& param, int32_t layerIndex) {
  PopupBehaviour::OnEnterWithLayer(direction, param, layerIndex);
  UISoundManager::Play("PopUp");
}
