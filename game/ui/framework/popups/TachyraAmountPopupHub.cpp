#include "game/ui/framework/popups/TachyraAmountPopupHub.h"

#include "engine/toolkit/Label.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<TachyraAmountPopupHub> registered;

std::string TachyraAmountPopupData::ToString() const {
  return "[TachyraAmountPopupData title=" + title + ", content=" + content + ", buttonLabel=" + buttonLabel +
         ", maxAmount=" + std::to_string(maxAmount) + "]";
}

void TachyraAmountPopupHub::Describe(Type<TachyraAmountPopupHub>& type) {
  using Hub = TachyraAmountPopupHub;
  type.Base<PopupBehaviour>();
  type.Field("title", &Hub::title);
  type.Field("content", &Hub::content);
  type.Field("buttonLabel", &Hub::buttonLabel);
  type.Field("amountText", &Hub::amountText);
  type.Field("okbutton", &Hub::okbutton);
  type.Field("closeButton", &Hub::closeButton);
  type.Field("nextButton", &Hub::nextButton);
  type.Field("doubleNextButton", &Hub::doubleNextButton);
  type.Field("prevButton", &Hub::prevButton);
  type.Field("doublePrevButton", &Hub::doublePrevButton);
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
}

void TachyraAmountPopupHub::Answer(int32_t amount) {
  if (data) data->amountUpdateFnc(amount);
  Close();
}

void TachyraAmountPopupHub::OnClickButton() {
  if (data) data->onClickButton(*this);
}

void TachyraAmountPopupHub::OnEnterWithLayer(int32_t direction, const std::any& param, int32_t layerIndex) {
  PopupBehaviour::OnEnterWithLayer(direction, param, layerIndex);
  UISoundManager::Play("PopUp");
}
