#include "game/store/PaymentDialog.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/tendrils/PopupManager.h"

// However it is closed, there is an answer; the first one counts.
void PaymentDialog::Ask(const Billing::Product& product, Action<bool> answer) {
  const auto pay = [answer](PopupBehaviour& popup) {
    answer(true);
    PopupManager::ClosePopup(popup);
  };
  GenericConfirmController::ShowPopup(
      T("store_payment_title", {{"name", product.title}, {"price", product.localizedPrice}}),
      T("store_payment_text"), pay, T("store_payment_pay"), &PopupManager::ClosePopup, T("tf_cancel"), true,
      UILayerEnums::AndroidDialogLayer, true, PopupImportance::Error, [answer] { answer(false); });
}
