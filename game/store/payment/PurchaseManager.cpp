#include "game/store/payment/PurchaseManager.h"

#include "engine/base/Crypto.h"
#include "engine/device/Preferences.h"
#include "engine/services/Billing.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/common/OstrelApp.h"
#include "game/net/client/NimbralNet.h"
#include "game/profile/Profile.h"
#include "game/store/StoreManagerV2.h"
#include "game/store/payment/IIAPManager.h"
#include "game/store/payment/PaymentDialog.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/rewards/RewardsPopupHub.h"
#include "json/Parser.h"

static const Managed<PurchaseManager> managed({.setUp = &PurchaseManager::Setup,
                                               .tearDown = &PurchaseManager::Teardown});

PurchaseManager& OstrelApp::GetPurchaseManager() const {
  return managed.Of(*this);
}

namespace {

constexpr std::string_view heard[] = {PurchaseManager::purchaseIAPDisabledEvent.name,
                                      PurchaseManager::purchaseIAPFailedEvent.name,
                                      PurchaseManager::purchaseIAPCancelledEvent.name,
                                      PurchaseManager::purchaseIAPInProgressEvent.name,
                                      PurchaseManager::purchaseIAPInvalidProductEvent.name,
                                      PurchaseManager::purchaseConsumedProvisionItemEvent.name,
                                      PurchaseManager::purchaseConsumeFailedEvent.name,
                                      PurchaseManager::purchaseSuccessfulPendingVerificationEvent.name,
                                      PurchaseManager::productListReceivedEvent.name,
                                      PurchaseManager::productListRequestFailedEvent.name,
                                      PurchaseManager::IAPInitSuccessEvent.name,
                                      PurchaseManager::IAPInitFailedEvent.name,
                                      PurchaseManager::IAPPendingPurchasesDoneEvent.name};

}  // namespace

PurchaseManager::PurchaseManager() = default;
PurchaseManager::~PurchaseManager() = default;

void PurchaseManager::Setup(OstrelApp& app) {
  _app = &app;
  // The UUID itself works as a password, so the store only gets its hash.
  _userId = Crypto::Sha1Text(app.GetNimbralNet().TransactionEngine().Identity().UUID);
  Billing::SetDialog(&PaymentDialog::Ask);
  for (const std::string_view event : heard) app.GetEventManager().AddListener(this, event);
}

void PurchaseManager::Teardown() {
  const Ref<OstrelApp> app = std::exchange(_app, nullptr);
  if (!app) return;
  for (const std::string_view event : heard) app->GetEventManager().DetachListener(this, event);
  _userId.clear();
  _waiting.clear();
  _beingVerified.clear();
}

std::shared_ptr<const PurchaseItem> PurchaseManager::GetProduct(std::string_view identifier) const {
  const auto found = std::ranges::find(
      _catalog, identifier, [](const auto& item) -> const std::string& { return item->identifier; });
  return found == _catalog.end() ? nullptr : *found;
}

std::string PurchaseManager::PriceOf(const StoreOffer& offer) const {
  const auto product = offer.IsIAP() ? GetProduct(offer.iapPackageId) : nullptr;
  return product ? product->localizedPrice : "";
}

TrackingManager::Offer PurchaseManager::Tracked(const StoreOffer& offer) {
  TrackingManager::Offer tracked{.id = offer.id,
                                 .catalogId = offer.catalogId,
                                 .iapPackageId = offer.iapPackageId,
                                 .IsIAP = offer.IsIAP(),
                                 .featured = offer.featured};
  const Ref<OstrelApp> app = OstrelApp::Instance();
  const auto product =
      app && offer.IsIAP() ? app->GetPurchaseManager().GetProduct(offer.iapPackageId) : nullptr;
  if (product) tracked.product = {product->price, product->localizedPrice, product->currencyLocale};
  return tracked;
}

bool PurchaseManager::HandleEvent(const IEvent& event) {
  const std::string* payload = Parameter::Read<std::string>(event.GetData());
  const std::string data = payload ? *payload : "";
  if (event.Is(productListReceivedEvent)) {
    OnProductList(data);
  } else if (event.Is(productListRequestFailedEvent)) {
    if (_isRequesting) FinishRequest(false);
  } else if (event.Is(IAPInitSuccessEvent)) {
    std::vector<std::string> identifiers;
    for (const auto& item : _catalog) identifiers.push_back(item->identifier);
    _wrapper->RequestProductData(identifiers);
  } else if (event.Is(IAPInitFailedEvent)) {
    OnInitFailed();
  } else if (event.Is(purchaseIAPInProgressEvent)) {
    const auto waiting = _waiting.find(data);
    if (waiting != _waiting.end())
      TrackingManager::Current().TrackInProgressPurchase(Tracked(*waiting->second.offer));
  } else if (event.Is(purchaseSuccessfulPendingVerificationEvent)) {
    VerifyReceipt(data);
  } else if (event.Is(purchaseIAPFailedEvent)) {
    OnDoneFailure(data, "tf_purchase_failed_please_retry");
  } else if (event.Is(purchaseIAPCancelledEvent)) {
    OnDoneFailure(data, "tf_purchase_cancelled");
  } else if (event.Is(purchaseIAPDisabledEvent)) {
    OnDoneFailure(data, "tf_purchase_disabled");
  } else if (event.Is(purchaseIAPInvalidProductEvent)) {
    OnDoneFailure(data, "tf_purchase_product_invalid");
  } else if (event.Is(IAPPendingPurchasesDoneEvent)) {
    ShowPendingPurchases();
  }
  return !event.Is(purchaseConsumeFailedEvent);
}

// --- products and prices

void PurchaseManager::RequestProductData(Products catalog, Action<> callback,
                                         bool finishPendingTransactions) {
  // If an earlier request is still waiting, this reply is for both.
  const auto both = [before = _productDataLoadedCB, callback] {
    before();
    callback();
  };
  _productDataLoadedCB = _isRequesting ? Action<>(both) : callback;
  _finishPendingPurchasesAtInit =
      finishPendingTransactions || (_isRequesting && _finishPendingPurchasesAtInit);
  _isRequesting = true;
  _catalog = std::move(catalog);
  ConnectToStore();
}

// The replies of the device's store go to the component that runs the application.
void PurchaseManager::ConnectToStore() {
  _wrapper =
      IAPManagerFactory::CreateIAPManager(Json::ClassName(typeid(_app->CoroutineRunner())), CallbackMethod);
}

void PurchaseManager::FinishRequest(bool isSetup) {
  _isRequesting = false;
  _isSetup = isSetup;
  std::exchange(_productDataLoadedCB, {})();
}

// Shows the prices from the last time.
void PurchaseManager::OnInitFailed() {
  const std::string products = Preferences::GetString(CatalogPreference);
  if (!products.empty()) PopulateCatalog(products);
  FinishRequest(false);
}

void PurchaseManager::OnProductList(const std::string& products) {
  if (!products.empty()) PopulateCatalog(products);
  if (!products.empty() && std::exchange(_finishPendingPurchasesAtInit, false))
    _wrapper->FinishPendingTransactions();
  if (_isRequesting) FinishRequest(true);
}

void PurchaseManager::PopulateCatalog(const std::string& products) {
  Json::Value list;
  try {
    list = Json::Parser::Parse(products);
  } catch (const Json::ParseException& exception) {
    LoggingManager::LogWarning(std::string("The list of products does not read: ") + exception.what());
  }
  if (!list.IsArray()) return;
  for (const Json::Value product : list.Elements()) {
    for (const auto& item : _catalog) {
      if (item->identifier != product["identifier"].View()) continue;
      item->currencyLocale = product["currencyCode"].Text();
      item->localizedPrice = product["localizedPrice"].Text();
      item->price = product["price"].AsFloat();
    }
  }
  std::erase_if(_catalog, [](const auto& item) {
    if (item->localizedPrice.empty()) LoggingManager::Log("Removing item from catalog: " + item->identifier);
    return item->localizedPrice.empty();
  });
  Preferences::SetString(CatalogPreference, products);
  Preferences::Save();
}

// --- a purchase

void PurchaseManager::TellThatItIsOver() const {
  _app->GetEventManager().TriggerEvent(StoreManagerV2::PurchaseCompleted);
}

void PurchaseManager::PurchaseProduct(const Offer& offer, OnSuccess success, OnFailure failure) {
  if (!_wrapper) ConnectToStore();
  _wrapper->PurchaseProduct(offer->iapPackageId, _userId);
  if (_isSetup) {
    _waiting[offer->iapPackageId] = {offer, std::move(success), std::move(failure)};
  } else {
    // The device's store was not asked, so there will be no reply.
    _app->GetEventManager().QueueEvent(StoreManagerV2::FailPurchasedRefreshedOfferEvent);
    _app->GetEventManager().QueueEvent(StoreManagerV2::PurchaseCompleted);
  }
}

// The same receipt may come again while the server is checking it. It must not be sent twice.
void PurchaseManager::VerifyReceipt(const std::string& receipt) {
  if (!_beingVerified.insert(receipt).second) return;
  const auto onValidated = [this, receipt](const Json::Value& result) {
    _beingVerified.erase(receipt);
    OnValidated(result);
  };
  const auto onFailure = [this, receipt](const Json::Value& error) {
    _beingVerified.erase(receipt);
    OnValidationFailed(error);
  };
  const Json::Value body = Json::Value::Object({{"receipt", receipt}, {"store", "GooglePlay"}});
  _app->GetProfile().SendProfileTransaction(ServerController, "ValidatePurchase", body, {this, onValidated},
                                            {this, onFailure}, true);
}

void PurchaseManager::OnValidated(const Json::Value& result) {
  std::vector<Reward> rewards;
  for (const Json::Value reward : result["rewards"].Elements()) rewards.push_back(Reward::FromJson(reward));
  const Json::Value products = result["receiptData"];
  if (!products.IsArray()) return _wrapper->ConsumeProduct(result["initialReceipt"].Text());
  for (const Json::Value product : products.Elements()) OnProductValidated(product, result, rewards);
}

void PurchaseManager::OnProductValidated(const Json::Value& product, const Json::Value& result,
                                         const std::vector<Reward>& rewards) {
  const std::string sku = product["productId"].Text(), purchaseData = result["initialReceipt"].Text();
  TrackingManager& tracking = TrackingManager::Current();
  const auto waiting = _waiting.find(sku);
  if (waiting != _waiting.end()) tracking.TrackPendingReceiptVerification(Tracked(*waiting->second.offer));
  _wrapper->ConsumeProduct(purchaseData);

  const Json::Value message = result["message"];
  if (!message["error"].IsNull()) {
    LoggingManager::LogWarning("The server refuses a purchase: " + message["error"].Text());
    return OnDoneFailure(sku, "tf_purchase_failed");
  }
  if (result["type"].View() == "WARN") {
    LoggingManager::LogWarning("The server warns of a purchase: " + message.Text());
  } else if (const auto item = GetProduct(sku)) {
    tracking.TrackRevenue(sku, item->currencyLocale, item->price, purchaseData);
  }
  OnDoneSuccess(sku, rewards);
}

// If the reply has neither product nor receipt, the problem is temporary. The purchase is kept and comes
// again. Whoever has just paid is told so.
void PurchaseManager::OnValidationFailed(const Json::Value& error) {
  LoggingManager::LogWarning("A purchase could not be checked: " + error["identifier"].Text());
  if (!error["initialReceipt"].IsEmpty()) {
    _wrapper->ConsumeProduct(error["initialReceipt"].Text());
  } else if (!error.IsNull() && !_waiting.empty()) {
    Helpers::QueueBasicPopup(T("store_payment_late_title"), T("store_payment_late"));
  }
  OnDoneFailure(error["identifier"].Text(), "tf_purchase_failed");
}

// An order that was delivered before has no rewards. If the reply with its rewards is still on the way, the
// waiting callback gets them then.
void PurchaseManager::OnDoneSuccess(const std::string& sku, const std::vector<Reward>& rewards) {
  if (sku.empty() || rewards.empty()) return TellThatItIsOver();
  const auto node = _waiting.extract(sku);
  if (node && node.mapped().success) return node.mapped().success(rewards, node.mapped().offer);
  _app->GetStoreManagerV2().TrackLatePurchase(sku, rewards);
  KeepPending(rewards);
}

void PurchaseManager::OnDoneFailure(const std::string& sku, const std::string& reasonTextId) {
  if (sku.empty()) return TellThatItIsOver();
  if (const auto node = _waiting.extract(sku)) node.mapped().failure(reasonTextId, node.mapped().offer);
}

// --- purchases of an earlier run

void PurchaseManager::KeepPending(const std::vector<Reward>& rewards) {
  for (const Reward& reward : rewards) {
    const auto same = std::ranges::find(_pendingPurchases, reward.ID, &Reward::ID);
    if (same == _pendingPurchases.end()) {
      _pendingPurchases.push_back(reward);
    } else {
      same->Amount += reward.Amount;
    }
  }
}

void PurchaseManager::ShowPendingPurchases() {
  if (_pendingPurchases.empty() || !_waiting.empty() ||
      std::exchange(_pendingPurchasesPopupAlreadyShown, true))
    return;
  const auto forget = [this] { _pendingPurchases.clear(); };
  RewardsPopupHub::ShowFromRewards(_pendingPurchases, RewardsFlowType::Store, "tf_store_purchase_success",
                                   "tf_pending_purchases", {this, forget}, "", "tf_okay",
                                   UILayerEnums::PendingPurchasesLayer);
}
