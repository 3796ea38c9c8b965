#pragma once

#include "game/cellar/Event.h"
#include "game/cellar/Moment.h"
#include "game/profile/Profile.h"
#include "game/store/InLinePurchaseCostData.h"
#include "game/store/SpecialOffer.h"
#include "game/store/StoreOffer.h"

class OstrelApp;

// The store: what the server offers this player, and every way to buy it. The server decides; this class
// keeps its last reply. Each reply replaces the whole catalogue, so keep an Offer, or its id. When an offer
// ends, this class asks for the new ones.
class StoreManagerV2 : public Tracked {
 public:
  using StoreOffer = ::StoreOffer;

  static constexpr const char* kServerController = "StoreController";
  static constexpr const char* kPurchaseProduct = "PurchaseProduct";
  static constexpr const char* kGetOffers = "GetOffers";
  static constexpr const char* kRefreshOffers = "RefreshOffers";
  static constexpr const char* kGetPackLookIn = "GetPackLookInById";
  static constexpr const char* kGetCheapestEnergyPackFromCurrency = "GetCheapestEnergyPackFromCurrency";
  static constexpr const char* kGetInlinePurchaseCost = "GetInlinePurchaseCost";
  static constexpr const char* kProceedInlinePurchase = "ProceedInlinePurchase";
  static constexpr const char* SetSeenStoreToday = "SetSeenStoreToday";

  static constexpr EventName<std::vector<Reward>> StorePurchasedSuccessful = Profile::PurchasedEventName;
  static constexpr EventName<> FailPurchasedRefreshedOfferEvent{"FailPurchasedRefreshedOfferEvent"};
  static constexpr EventName<InLinePurchaseCostData> GotInlinePurchaseCostEvent{"GotInlinePurchaseCostEvent"};
  static constexpr EventName<InLinePurchaseCostData> ProceedInlinePurchaseSuccessfulEvent{
      "ProceedInlinePurchaseSuccessfulEvent"};
  static constexpr EventName<> PurchaseCompleted{"PurchaseCompleted"};  // or a payment has failed
  static constexpr EventName<> OffersRenewed{"OffersRenewed"};          // because one has ended

  void Setup(OstrelApp& app) { _app = &app; }
  void Teardown();
  void LoadProfileData(const Json::Value& profileData);

  // --- the catalogue
  // Loads it. If there is no reply, the player can try again or give up.
  void RefreshOffers(Action<> callback = {}, Action<> onGivenUp = {});
  void LoadIAPCatalog(Action<> onCatalogLoaded);  // also calls back if the player gives up
  // Loads the prices of offers for real money.
  void RequestInAppProductData(bool finishPendingTransaction, Action<> callback = {});

  Offer GetOffer(const std::string& id) const;  // null if there is none
  std::vector<Offer> GetProductsByType(StoreProductType type) const;
  std::vector<Offer> GetAllOffers() const;
  // The offers that can be bought now, and that are this item or may contain it.
  std::vector<Offer> OffersWith(const std::string& protoId, int32_t rank) const;
  StoreProductType GetTab(const Reward& reward) const;  // the tab that sells it
  static bool IsOfferExpired(const StoreOffer& offer);
  bool isOfferOutOfStock(const Offer& offer) const;
  int64_t NextDraw() const;  // when the drawn offers change by themselves
  // The offer as this player gets it: the first purchase is free.
  Offer ForPlayer(const Offer& offer) const;

  bool SeenStoreToday() const { return _seenStoreToday; }
  void SendSeenStoreToday();

  // --- buying (StorePurchases.cpp)
  // Returns whether a purchase has begun. When the rewards are shown, the player already has them.
  bool PurchaseOffer(const Offer& offer, bool showRewardDialog);
  void OnPurchaseSuccessful(const std::vector<Reward>& rewards, const Offer& offer, bool showRewardDialog);
  // For a payment of an earlier run that has only been confirmed now.
  void TrackLatePurchase(const std::string& sku, const std::vector<Reward>& rewards) const;

  // With onPrice, blocks input and passes the price to it. Otherwise, it sends GotInlinePurchaseCostEvent.
  using OnPrice = Action<const InLinePurchaseCostData&>;
  void GetInlinePurchaseCost(const std::string& protoID, InlinePurchaseType type, int32_t requiredAmount,
                             int32_t rank = -1, OnPrice onPrice = {});
  void ProceedInlinePurchase(const InLinePurchaseCostData& purchase);
  // What a parcel may contain. The reply has a list of rewards for each loot table.
  void GetPackLookIn(const StoreOffer& offer, Profile::OnReply successCallback,
                     WhenRefused refused = WhenRefused::Note());
  void GetCheapestEnergyPackFromCurrency(StoreProductType productType, const Currency& currencyToLookUp,
                                         Profile::OnReply successCallback, Profile::OnReply failureCallback);
  void PromptToGoToCurrencyStore(const Currency& missing);
  static void OnGotoEnergyStore(const std::string& energyType);      // takes the id of the currency's record
  static void OnGotoCurrencyStore(const std::string& currencyType);  // takes its name

  // --- offers for a limited time (SpecialOffers.cpp)
  void LoadSpecialOffer(const Json::Value& specialOfferData);
  std::vector<SpecialOffer> GetActiveSpecialOffers() const;
  bool IsSpecialOfferAvailable(const StoreOffer& offer) const;
  bool IsSpecialOfferAndUnavailable(const StoreOffer& offer) const {
    return !offer.specialOfferId.empty() && !IsSpecialOfferAvailable(offer);
  }
  int64_t GetSpecialOfferExpireTimestamp(const StoreOffer& offer, int64_t defaultValue) const;
  bool ShouldSeeAnySpecialOffer(bool respectCooldown) const;
  void MarkSpecialOffersAsViewed();

  // --- offers that are drawn at random, and can be drawn again for a price (StoreRefreshes.cpp)
  void ReloadRefreshesData(Action<> onComplete);  // always calls back
  void ReadRefreshes(const Json::Value& ladders);
  Currency GetRefreshRandomizedCost(const std::string& tab) const;
  void RefreshRandomizedOffers(const std::string& tab);
  bool canRefresh() const { return !_refreshOfferInFlight; }
  std::vector<Offer> GetActivateRandomizedOffer(StoreProductType tab) const;

 private:
  void Rebuild(const Json::Value& offers);
  void WaitForFirstEnd();
  void Renew();
  void AddOffer(const Offer& offer);
  void OnPurchaseFailed(const std::string& reasonTextId);
  void OnIAPPurchaseSuccessful(const std::vector<Reward>& rewards, const Offer& offer);
  void OnIAPPurchaseFailed(const std::string& errorTextId, const Offer& offer);
  bool ShowBoughtHero(const Reward& hero) const;
  void ShowBought(const std::vector<Reward>& rewards, const StoreOffer& offer, bool showRewardDialog) const;
  bool IsOpen(const SpecialOffer& special) const;

  Ref<OstrelApp> _app;  // between Setup and Teardown
  std::map<std::string, Offer> _storeProductsById;
  std::map<StoreProductType, std::vector<Offer>> _storeProductsByType;  // in the order of the screen
  std::vector<Offer> _specialsTab;
  Moment _renewal;
  bool _seenStoreToday = false;

  std::vector<SpecialOffer> _specialOffers;
  std::map<std::string, int64_t> _specialOfferLastViews;  // in server time

  std::map<std::string, std::vector<Currency>> _storeRefreshCostByTab;  // the price of each refresh, in order
  std::map<std::string, int32_t> _storeRefreshesByTab;                  // how many the player has paid for
  bool _refreshOfferInFlight = false;
};
