#include "game/ui/framework/popups/GenericPurchaseController.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/EventManager.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/profile/Statistics.h"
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

void GenericPurchaseController::ShowPopup(const std::string& title, const std::string& description,
                                          const std::string& analyticsInfo, std::vector<Currency> cost,
                                          Callback okButtonCallback, const std::string& okButtonText,
                                          Callback cancelButtonCallback, const std::string& cancelButtonText,
                                          const std::string& iapOverrideString, int32_t overrideAmountToUse,
                                          Action<> onClosed, PopupImportance importance) {
  const auto data = std::make_shared<GenericPurchaseData>();
  data->Title = title;
  data->Description = description;
  data->AnalyticsInfo = analyticsInfo;
  data->Cost = std::move(cost);
  data->OkButtonCallback = std::move(okButtonCallback);
  data->OkButtonText = okButtonText;
  data->CancelButtonCallback = std::move(cancelButtonCallback);
  data->CancelButtonText = cancelButtonText;
  data->IAPOverrideString = iapOverrideString;
  data->OverrideAmountToUse = overrideAmountToUse;
  OstrelApp::Instance()->GetPopupManager().QueuePopup(UIKey, data, UILayerEnums::ConfirmationLayer,
                                                      importance, std::move(onClosed));
}

void GenericPurchaseController::Setup(const PopupData& shown, bool permanent) {
  PopupBehaviour::Setup(shown, permanent);
  data = Expect<GenericPurchaseData>(shown);
  if (data) SetData(*data);
}

void GenericPurchaseController::SetData(const GenericPurchaseData& shown) {
  title->SetText(shown.Title);
  description->SetText(shown.Description);
  const std::string caption = shown.OkButtonText.empty() ? purchaseButton->text->Text() : shown.OkButtonText;
  purchaseButton->UpdateCurrency(shown.Cost, caption, Statistics::st1Economy, shown.AnalyticsInfo,
                                 {.overrideAmountToUse = shown.OverrideAmountToUse});
  const LocalizationManager& texts = OstrelApp::Instance()->GetLocalizationManager();
  cancelButtonText->SetText(shown.CancelButtonText.empty() ? texts.T("tf_cancel") : shown.CancelButtonText);
  if (!shown.IAPOverrideString.empty()) purchaseButton->cost->SetText(shown.IAPOverrideString);
}

void GenericPurchaseController::HandleOk() {
  if (data) Run(data->OkButtonCallback);
}

void GenericPurchaseController::HandleCancel() {
  if (data) Run(data->CancelButtonCallback);
}

void GenericPurchaseController::OnEnter(int32_t direction, const std::any& param) {
  PopupBehaviour::OnEnter(direction, param);
  UISoundManager::Play("PopUp");
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetEventManager().AddListener(this, Profile::PurchasedEventName);
}

void GenericPurchaseController::OnExit(int32_t direction) {
  PopupBehaviour::OnExit(direction);
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetEventManager().DetachListener(this, Profile::PurchasedEventName);
}

bool GenericPurchaseController::HandleEvent(const IEvent& event) {
  if (event.Is(Profile::PurchasedEventName)) HandleCancel();
  return false;
}
