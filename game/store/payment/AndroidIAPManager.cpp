#include "engine/services/Billing.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/net/session/NetworkManager.h"
#include "game/store/payment/IIAPManager.h"
#include "game/store/payment/PurchaseManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

// Nothing can be bought until the products are known, and this works only if the player has signed in.
void AskToSignIn() {
  const auto signIn = [](PopupBehaviour& popup) {
    PopupManager::ClosePopup(popup);
    App().GetNetworkManager().Social().ReLaunchWithSocialAuth();
  };
  GenericConfirmController::ShowPopup({.title = T("tf_purchase_failed"),
                                       .body = T("tf_android_please_login"),
                                       .okButton = T("tf_continue"),
                                       .onOk = signIn,
                                       .cancelButton = T("tf_android_quit_cancel_button"),
                                       .onCancel = &PopupManager::ClosePopup,
                                       .layer = UILayerEnums::AndroidDialogLayer,
                                       .importance = PopupImportance::Error});
}

class AndroidIAPManager final : public IIAPManager {
 public:
  AndroidIAPManager(const std::string& callbackClass, const std::string& callbackMethod) {
    Billing::Init(App().GetGlobalConfig().Base64PublicKey, callbackClass, callbackMethod);
  }

  void PurchaseProduct(const std::string& sku, const std::string& userName) override {
    if (!App().GetPurchaseManager().IsSetup()) return AskToSignIn();
    Billing::PurchaseProduct(sku, userName + "." + sku);
  }
  void RequestProductData(const std::vector<std::string>& productIdentifiers) override {
    std::string list;
    for (const std::string& identifier : productIdentifiers) list += (list.empty() ? "" : ",") + identifier;
    Billing::QueryInventory(list);
  }
  void ConsumeProduct(const std::string& purchaseData) override { Billing::ConsumeProduct(purchaseData); }
  void FinishPendingTransactions() override { Billing::FinishPendingTransactions(); }
};

}  // namespace

std::unique_ptr<IIAPManager> IAPManagerFactory::CreateIAPManager(const std::string& callbackClass,
                                                                 const std::string& callbackMethod) {
  return std::make_unique<AndroidIAPManager>(callbackClass, callbackMethod);
}
