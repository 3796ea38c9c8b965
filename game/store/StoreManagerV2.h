#pragma once

#include "game/cellar/Event.h"
#include "game/cellar/Moment.h"
#include "game/profile/Profile.h"
#include "game/store/InLinePurchaseCostData.h"
#include "game/store/SpecialOffer.h"
#include "game/store/StoreOffer.h"

class OstrelApp;

// The store: what the server offers this player, and every way to buy it. The server decides about all of it;
// here is what it last said. Each reply replaces the whole catalogue, so keep an Offer, or its id. As soon as
// the time of an offer is over, it asks what has come in its place.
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
  static constexpr EventName<> PurchaseCompleted{"PurchaseCompleted"};  // with real money, or not
  static constexpr EventName<> OffersRenewed{"OffersRenewed"};          // by the clock

  void Setup(OstrelApp& app) { _app = &app; }
  void Teardown();
  void LoadProfileData(const Json::Value& profileData);

  // --- the catalogue
  // Asks for it. Without an answer the player may try again, or give up.
  void RefreshOffers(Action<> callback = {}, Action<> onGivenUp = {});
  void LoadIAPCatalog(Action<> onCatalogLoaded);  // calls back also when the player gives up
  // The prices of what takes real money.
  void RequestInAppProductData(bool finishPendingTransaction, Action<> callback = {});

  Offer GetOffer(const std::string& id) const;  // null if there is none
  std::vector<Offer> GetProductsByType(StoreProductType type) const;
  std::vector<Offer> GetAllOffers() const;
  // That can be bought now, and are the item or may hold it.
  std::vector<Offer> OffersWith(const std::string& protoId, int32_t rank) const;
  StoreProductType GetTab(const Reward& reward) const;  // where it is sold
  static bool IsOfferExpired(const StoreOffer& offer);
  bool isOfferOutOfStock(const Offer& offer) const;
  int64_t NextDraw() const;  // when all that is drawn changes by itself
  // As this player is to see it: the first purchase is free.
  Offer ForPlayer(const Offer& offer) const;

  bool SeenStoreToday() const { return _seenStoreToday; }
  void SendSeenStoreToday();

  // --- buying (StorePurchases.cpp)
  // True when a purchase has begun. The goods have arrived by the time they are shown.
  bool PurchaseOffer(const Offer& offer, bool showRewardDialog);
  void OnPurchaseSuccessful(const std::vector<Reward>& rewards, const Offer& offer, bool showRewardDialog);

  // Answers with GotInlinePurchaseCostEvent, or only whoever asks, who keeps the player waiting meanwhile.
  using OnPrice = Action<const InLinePurchaseCostData&>;
  void GetInlinePurchaseCost(const std::string& protoID, InlinePurchaseType type, int32_t requiredAmount,
                             int32_t rank = -1, OnPrice onPrice = {});
  void ProceedInlinePurchase(const InLinePurchaseCostData& purchase);
  // What may be inside: for each table of loot the list of its rewards.
  void GetPackLookIn(const StoreOffer& offer, Profile::OnReply successCallback,
                     WhenRefused refused = WhenRefused::Note());
  void GetCheapestEnergyPackFromCurrency(StoreProductType productType, const Currency& currencyToLookUp,
                                         Profile::OnReply successCallback, Profile::OnReply failureCallback);
  void PromptToGoToCurrencyStore(const Currency& missing);
  static void OnGotoEnergyStore(const std::string& energyType);      // by the id of its record
  static void OnGotoCurrencyStore(const std::string& currencyType);  // by its name

  // --- offers for a while (SpecialOffers.cpp)
  void LoadSpecialOffer(const Json::Value& specialOfferData);
  std::vector<SpecialOffer> GetActiveSpecialOffers() const;
  bool IsSpecialOfferAvailable(const StoreOffer& offer) const;
  bool IsSpecialOfferAndUnavailable(const StoreOffer& offer) const {
    return !offer.specialOfferId.empty() && !IsSpecialOfferAvailable(offer);
  }
  int64_t GetSpecialOfferExpireTimestamp(const StoreOffer& offer, int64_t defaultValue) const;
  bool ShouldSeeAnySpecialOffer(bool respectCooldown) const;
  void MarkSpecialOffersAsViewed();

  // --- offers that are drawn, and drawn anew for a price (StoreRefreshes.cpp)
  void ReloadRefreshesData(Action<> onComplete);  // calls back in every case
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
  std::map<StoreProductType, std::vector<Offer>> _storeProductsByType;  // as they are shown
  std::vector<Offer> _specialsTab;
  Moment _renewal;
  bool _seenStoreToday = false;

  std::vector<SpecialOffer> _specialOffers;
  std::map<std::string, int64_t> _specialOfferLastViews;  // in server time

  std::map<std::string, std::vector<Currency>> _storeRefreshCostByTab;  // the first one's price, and so on
  std::map<std::string, int32_t> _storeRefreshesByTab;                  // that the player has paid
  bool _refreshOfferInFlight = false;
};
