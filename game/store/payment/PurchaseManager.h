#pragma once

#include <set>

#include "game/analytics/TrackingManager.h"
#include "game/cellar/Event.h"
#include "game/store/StoreOffer.h"

class IIAPManager;
class OstrelApp;

// A product that the device's store sells for real money. If localizedPrice is empty, the price is unknown.
struct PurchaseItem {
  explicit PurchaseItem(std::string sku) : identifier(std::move(sku)) {}

  std::string identifier;
  float price = 0;
  std::string localizedPrice, currencyLocale;
};

// Purchases with real money. The device's store takes the payment, the server checks the receipt and gives
// the rewards, and then the purchase is marked as used up. If that is interrupted, it goes on at the next
// start.
class PurchaseManager : public Tracked, public IEventListener {
 public:
  static constexpr const char* ServerController = "PurchaseController";
  static constexpr const char* CallbackMethod = "IAPPluginCallback";  // a method of the AppProxy
  static constexpr const char* CatalogPreference = "AndroidIAPCatalog";

  // The replies of the device's store.
  static constexpr EventName<std::string> purchaseIAPDisabledEvent{"IAPPurchaseDisabledEvent"};
  static constexpr EventName<std::string> purchaseIAPFailedEvent{"IAPPurchaseFailedEvent"};
  static constexpr EventName<std::string> purchaseIAPCancelledEvent{"IAPPurchaseCancelledEvent"};
  static constexpr EventName<std::string> purchaseIAPInProgressEvent{"IAPPurchaseInProgressEvent"};
  static constexpr EventName<std::string> purchaseIAPInvalidProductEvent{"IAPPurchaseInvalidProductEvent"};
  static constexpr EventName<std::string> purchaseConsumedProvisionItemEvent{
      "IAPPurchaseConsumeProvisionItemEvent"};
  static constexpr EventName<std::string> purchaseConsumeFailedEvent{"IAPPurchaseConsumeFailedEvent"};
  static constexpr EventName<std::string> purchaseSuccessfulPendingVerificationEvent{
      "IAPPurchaseSuccessfulPendingVerificationEvent"};
  static constexpr EventName<std::string> productListReceivedEvent{"IAPProductListReceivedEvent"};
  static constexpr EventName<std::string> productListRequestFailedEvent{"IAPProductListRequestFailedEvent"};
  static constexpr EventName<std::string> IAPInitSuccessEvent{"IAPInitSuccessEvent"};
  static constexpr EventName<std::string> IAPInitFailedEvent{"IAPInitFailedEvent"};
  static constexpr EventName<std::string> IAPPendingPurchasesDoneEvent{"IAPPendingPurchasesDoneEvent"};

  using Products = std::vector<std::shared_ptr<PurchaseItem>>;
  using OnSuccess = Action<const std::vector<Reward>&, const Offer&>;
  using OnFailure = Action<const std::string&, const Offer&>;  // with the text id of the reason

  PurchaseManager();
  ~PurchaseManager() override;
  void Setup(OstrelApp& app);
  void Teardown();
  bool HandleEvent(const IEvent& event) override;

  bool IsSetup() const { return _isSetup; }  // whether products can be bought
  const Products& GetProducts() const { return _catalog; }
  std::shared_ptr<const PurchaseItem> GetProduct(std::string_view identifier) const;  // null if unknown
  // The price as the device's store writes it; "" while it is unknown.
  std::string PriceOf(const StoreOffer& offer) const;
  static TrackingManager::Offer Tracked(const StoreOffer& offer);

  // Asks for the prices of a new catalogue. Always calls back.
  void RequestProductData(Products catalog, Action<> callback, bool finishPendingTransactions);
  void PurchaseProduct(const Offer& offer, OnSuccess success, OnFailure failure);

 private:
  struct Waiting {
    Offer offer;
    OnSuccess success;
    OnFailure failure;
  };

  void ConnectToStore();
  void FinishRequest(bool isSetup);
  void OnInitFailed();
  void OnProductList(const std::string& products);
  void PopulateCatalog(const std::string& products);

  void VerifyReceipt(const std::string& receipt);
  void OnValidated(const Json::Value& result);
  void OnProductValidated(const Json::Value& product, const Json::Value& result,
                          const std::vector<Reward>& rewards);
  void OnValidationFailed(const Json::Value& error);
  void OnDoneSuccess(const std::string& sku, const std::vector<Reward>& rewards);
  void OnDoneFailure(const std::string& sku, const std::string& reasonTextId);
  void TellThatItIsOver() const;
  void KeepPending(const std::vector<Reward>& rewards);
  void ShowPendingPurchases();

  Ref<OstrelApp> _app;  // between Setup and Teardown
  std::string _userId;
  std::unique_ptr<IIAPManager> _wrapper;  // for the last request
  Products _catalog;
  Action<> _productDataLoadedCB;  // while a request is under way
  bool _isRequesting = false;
  bool _finishPendingPurchasesAtInit = false;
  bool _isSetup = false;

  std::map<std::string, Waiting> _waiting;  // by product, until its purchase is over
  std::set<std::string> _beingVerified;     // receipts that the server is checking
  std::vector<Reward> _pendingPurchases;    // rewards of purchases that nothing has waited for
  bool _pendingPurchasesPopupAlreadyShown = false;
};
