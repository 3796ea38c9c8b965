#include "game/store/payment/PaymentDialog.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/tendrils/PopupManager.h"

// There is always an answer, however the pop-up closes. Only the first one counts.
void PaymentDialog::Ask(const Billing::Product& product, Action<bool> answer) {
  const auto pay = [answer](PopupBehaviour& popup) {
    answer(true);
    PopupManager::ClosePopup(popup);
  };
  GenericConfirmController::ShowPopup(
      {.title = T("store_payment_title", {{"name", product.title}, {"price", product.localizedPrice}}),
       .body = T("store_payment_text"),
       .okButton = T("store_payment_pay"),
       .onOk = pay,
       .cancelButton = T("tf_cancel"),
       .onCancel = &PopupManager::ClosePopup,
       .onClosed = [answer] { answer(false); },
       .layer = UILayerEnums::AndroidDialogLayer,
       .importance = PopupImportance::Error});
}
