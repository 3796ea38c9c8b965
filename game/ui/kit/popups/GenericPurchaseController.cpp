#include "game/ui/kit/popups/GenericPurchaseController.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/Statistics.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"

static const Json::Registered<GenericPurchaseController> registered;

void GenericPurchaseController::Describe(Type<GenericPurchaseController>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(GenericPurchaseController, title, description, purchaseButton, cancelButtonText);
  type.Operation("HandleOk", &GenericPurchaseController::HandleOk);
  type.Operation("HandleCancel", &GenericPurchaseController::HandleCancel);
}

void GenericPurchaseController::ShowPopup(PopupQuestion question) {
  if (!question.onCancel) question.onCancel = &PopupManager::ClosePopup;
  const PopupImportance importance = question.importance.value_or(PopupImportance::Normal);
  const Action<> onClosed = question.onClosed;
  App().GetPopupManager().QueuePopup(UIKey, std::make_shared<GenericPurchaseData>(std::move(question)),
                                     UILayerEnums::ConfirmationLayer, importance, onClosed);
}

void GenericPurchaseController::Setup(const PopupData& shown, bool permanent) {
  PopupBehaviour::Setup(shown, permanent);
  data = Expect<GenericPurchaseData>(shown);
  if (data) SetData(*data);
}

void GenericPurchaseController::SetData(const GenericPurchaseData& shown) {
  const PopupQuestion& question = shown.question;
  title->SetText(question.title);
  description->SetText(question.body);
  const std::string caption = question.okButton.empty() ? purchaseButton->text->Text() : question.okButton;
  purchaseButton->UpdateCurrency(question.cost, caption, Statistics::st1Economy, question.analyticsInfo,
                                 {.overrideAmountToUse = question.amountInHand});
  cancelButtonText->SetText(question.cancelButton.empty() ? T("tf_cancel") : question.cancelButton);
  if (!question.iapPrice.empty()) purchaseButton->cost->SetText(question.iapPrice);
}

void GenericPurchaseController::HandleOk() {
  if (!data) return;
  if (data->question.until() != data->until) return Close();
  Run(data->question.onOk);
}

void GenericPurchaseController::HandleCancel() {
  if (data) Run(data->question.onCancel);
}

void GenericPurchaseController::OnEnter(int32_t direction, const std::any& param) {
  PopupBehaviour::OnEnter(direction, param);
  UISoundManager::Play("PopUp");
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    _heard.On(app->GetEventManager(), Profile::PurchasedEventName,
              {this, &GenericPurchaseController::HandleCancel});
}

void GenericPurchaseController::OnExit(int32_t direction) {
  PopupBehaviour::OnExit(direction);
  _heard.End();
}
