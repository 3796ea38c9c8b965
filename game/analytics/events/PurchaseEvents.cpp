// The store: purchases with and without real money, and how far they got.
#include "game/analytics/AnalyticsManager.h"
#include "game/analytics/UserAcquisitionManager.h"
#include "game/analytics/events/TrackedEvent.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"

namespace {

using Offer = TrackingManager::Offer;

constexpr const char* spendMethods[] = {"store",        "talent_tree",   "character_upgrade",
                                        "item_upgrade", "item_purchase", "revive"};

// Rounds halves to the even neighbor.
int32_t Hundredths(const Offer& offer) {
  return offer.product ? static_cast<int32_t>(std::lrint(offer.product->price * 100)) : 0;
}

void TrackStage(TrackingManager& tracking, const char* stage, const Offer& offer) {
  TrackedEvent event(tracking, {stage, TrackingManager::st1Economy, TrackingManager::st2Store,
                                offer.iapPackageId, Hundredths(offer)});
  event.With({{"iap_package_id", offer.iapPackageId}, {"catalog_id", offer.catalogId}});
  if (offer.product) {
    event.With(
        {{"item_price", offer.product->price}, {"item_price_currency", offer.product->currencyLocale}});
  }
  event.Send();
}

void TrackPaidPurchase(TrackingManager& tracking, OstrelApp& app, const Offer& offer) {
  const TrackingManager::Product& product = offer.product.value();
  TrackedEvent event(tracking,
                     {"IAP_" + offer.id, "IAP", "valid", product.currencyLocale, Hundredths(offer)});
  event.With({{"catalog_id", offer.catalogId},
              {"iap_package_id", offer.iapPackageId},
              {"item_price", product.price},
              {"item_localized_price", product.localizedPrice},
              {"item_price_currency", product.currencyLocale}});
  event.Publish("iap",
                {{"iap_name", event.words.n}, {"iap_value", event.words.v}, {"player_level", event.level}});
  event.PublishWallet().PublishAlso({{"username", app.GetProfile().ProfileData().Name}}).Send();

  const TrackedEvent::Words complete{"iap_complete", TrackingManager::st1Economy, TrackingManager::st2Store,
                                     offer.id};
  app.GetUserAcquisitionManager()->TrackPurchase(product.price, product.currencyLocale,
                                                 event.Parameters(complete));
  event.Attribute(UAConstants::AdjustIAPSuccess, complete);
}

std::string ItemWord(const TrackingManager::InlinePurchase& purchase) {
  return purchase.isMaterial ? "Material"
                             : TrackingManager::GetCurrencyTypeString({purchase.currencyRequired});
}

}  // namespace

void TrackingManager::TrackPurchase(const Offer& offer, Costs cost, SpendMethod method,
                                    Text methodDescription) {
  if (offer.IsIAP) {
    if (_app && offer.product) TrackPaidPurchase(*this, *_app, offer);
    return;
  }
  TrackedEvent(*this, {offer.id, "Sink"})
      .With({{"catalog_id", offer.catalogId}})
      .SendForEach(cost, [&](TrackedEvent& event) {
        event.With({{"currency_type", event.words.st3},
                    {"is_featured_pack", offer.featured},
                    {"sub3", spendMethods[static_cast<size_t>(method)]},
                    {"sub4", methodDescription}});
        event.PublishSink(event.words.st3, "");
      });
}

void TrackingManager::TrackInvalidPurchase(const Offer& offer) {
  if (_app) _app->GetUserAcquisitionManager()->TrackInvalidPurchase(offer.iapPackageId);
  TrackStage(*this, "iap_invalid", offer);
}

void TrackingManager::TrackInProgressPurchase(const Offer& offer) {
  TrackStage(*this, "iap_in_progress", offer);
}

void TrackingManager::TrackPendingReceiptVerification(const Offer& offer) {
  TrackStage(*this, "iap_receipt_verification", offer);
}

void TrackingManager::TrackInlinePurchase(const InlinePurchase& purchase) {
  TrackedEvent(*this, {"inline_" + purchase.gameItemProtoId, "Sink", ItemWord(purchase), purchase.costType,
                       purchase.costAmount})
      .PublishSink(purchase.costType, "")
      .Send();
}

void TrackingManager::TrackInvalidInlinePurchase(const InlinePurchase& purchase) {
  TrackedEvent(*this, {"inline_purchase_invalid", st1Economy, purchase.gameItemProtoId, ItemWord(purchase)})
      .Send();
}

void TrackingManager::TrackRevenue(Text productIdentifier, Text currency, double price, Text receipt) {
  if (_app) _app->GetAnalyticsManager()->TrackRevenue({productIdentifier, currency, price, receipt});
}

void TrackingManager::IAP(Text sku, int32_t v) {
  TrackedEvent(*this, {"iap_purchase", st1Economy, sku, "", v}).Send();
}

void TrackingManager::TrackCustomizedOfferSeen(Text offerId, int64_t remainingTime) {
  TrackedEvent(*this, {"custoffer_activated", "customizedoffers", st2Store, offerId})
      .Publish("customizedoffers", {{"offerid", offerId}, {"remaining_time", remainingTime}})
      .Send();
}

void TrackingManager::TrackStoreMoreButtonClicked(Text tabName, bool movingRight) {
  const char* direction = movingRight ? "Direction: Right" : "Direction: Left";
  TrackedEvent(*this, {"store", tabName, "MoreButtonClicked", direction}).Send();
}

void TrackingManager::TrackHeroProfileBuyShards(Text packID, Text storeTab, int32_t badgedPacks) {
  TrackedEvent(*this, {"HeroProfile", "BuyShards", "", "", 1})
      .With({{"pack_focus_Id", packID}, {"storeTab", storeTab}, {"number_of_badged_packs", badgedPacks}})
      .Send();
}
