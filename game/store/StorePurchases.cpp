// Purchases: with the game's currencies, with real money, and of things that are missing right now.
#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/hub/SkyholmState.h"
#include "game/store/StoreHub.h"
#include "game/store/StoreManagerV2.h"
#include "game/store/parcels/GachaPurchaseController.h"
#include "game/store/payment/PurchaseManager.h"
#include "game/system/OnlineTroubles.h"
#include "game/system/rating/RateMeUIHub.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/rewards/RewardsPopupHub.h"
#include "json/Converter.h"

namespace {

constexpr const char* rewardHero = "Hero";  // a reward with the id of one of the player's heroes

Json::Value PurchaseOf(const StoreOffer& offer) {
  const Json::Value body =
      Json::Value::Object({{"offerId", offer.id}, {"costs", Profile::CostOf(offer.Price())}});
  if (offer.randomized && offer.Reward) {
    body.SetItem("RewardID", offer.Reward->name);
    body.SetItem("RewardRank", offer.Reward->rank);
    body.SetItem("RewardAmount", offer.Reward->amount);
    body.SetItem("RewardType", offer.Reward->type);
  }
  return body;
}

void TrackGain(const Reward& reward, const std::string& offerId) {
  TrackingManager& tracking = TrackingManager::Current();
  const char* source = TrackingManager::st2Store;
  const auto amount = static_cast<int32_t>(std::min<int64_t>(reward.Amount, INT32_MAX));
  if (reward.Type == Reward::RewardCurrency) {
    tracking.AddCurrency(reward.ID, source, offerId, {}, amount);
  } else if (reward.Type == Reward::RewardShard) {
    tracking.AddHero(reward.ID, source, amount);
  } else {
    tracking.AddItem(reward.ID, source, amount);
  }
}

void SayThatRequestFailed(const Json::Value& reply) {
  const std::string error = reply["error"].Text();
  if (!error.empty()) Helpers::QueueBasicPopup(T("tf_request_failed"), error);
}

}  // namespace

InLinePurchaseCostData InLinePurchaseCostData::FromJson(const Json::Value& record) {
  const std::string item = record["gameItemProtoId"].Text();
  return {.gameItemProtoId = item,
          .currencyRequired = CostManager::GetCurrencyFromCurrencyProto(item),
          .neededAmount = record["requiredAmount"].AsInt(),
          .costType = record["costType"].Text(),
          .costAmount = record["costAmount"].AsInt(),
          .rank = record["rank"].AsInt(),
          .type = Json::Converter::AsEnum<InlinePurchaseType>(record["gameItemType"])};
}

// --- an offer

bool StoreManagerV2::PurchaseOffer(const Offer& offer, bool showRewardDialog) {
  if (!_app->GetProfile().CanAfford(offer->Price())) {
    if (offer->IsIAP()) TrackingManager::Current().TrackInvalidPurchase(PurchaseManager::Tracked(*offer));
    OnPurchaseFailed("tf_store_not_enough_currency");
    return false;
  }
  if (offer->IsIAP() && isOfferOutOfStock(offer)) {
    Helpers::QueueBasicPopup(T("tf_unauthorized_purchase"), T("tf_offer_limited"));
    return false;
  }
  if (offer->IsIAP()) {
    _app->GetPurchaseManager().PurchaseProduct(offer, {this, &StoreManagerV2::OnIAPPurchaseSuccessful},
                                               {this, &StoreManagerV2::OnIAPPurchaseFailed});
    return true;
  }

  const auto onBought = [this, offer, showRewardDialog](const Json::Value& result) {
    std::vector<Reward> rewards;
    for (const Json::Value reward : result.Elements()) rewards.push_back(Reward::FromJson(reward));
    OnPurchaseSuccessful(rewards, offer, showRewardDialog);
  };
  const auto onFailure = [this](const Json::Value& error) {
    if (_app && !_app->GetOnlineTroubles().IsSentAgain(error))
      OnPurchaseFailed("tf_purchase_failed_please_retry");
  };
  _app->GetProfile().SendProfileTransaction(kServerController, kPurchaseProduct, PurchaseOf(*offer),
                                            {this, onBought}, {this, onFailure}, true);
  return true;
}

// The offers may have changed, so they are loaded again. The event follows once they are there, or once the
// player has given up on them.
void StoreManagerV2::OnPurchaseFailed(const std::string& reasonTextId) {
  const auto tell = [this] {
    if (_app) _app->GetEventManager().TriggerEvent(FailPurchasedRefreshedOfferEvent);
  };
  RefreshOffers({this, tell}, {this, tell});
  Helpers::QueueBasicPopup(T("tf_purchase_failed"), T(reasonTextId));
}

void StoreManagerV2::OnIAPPurchaseSuccessful(const std::vector<Reward>& rewards, const Offer& offer) {
  OnPurchaseSuccessful(rewards, offer, true);
  _app->GetEventManager().TriggerEvent(PurchaseCompleted);
}

void StoreManagerV2::OnIAPPurchaseFailed(const std::string& errorTextId, const Offer& offer) {
  if (offer && offer->IsIAP())
    TrackingManager::Current().TrackInvalidPurchase(PurchaseManager::Tracked(*offer));
  OnPurchaseFailed(errorTextId);
  _app->GetEventManager().TriggerEvent(PurchaseCompleted);
}

void StoreManagerV2::OnPurchaseSuccessful(const std::vector<Reward>& rewards, const Offer& offer,
                                          bool showRewardDialog) {
  TrackingManager::Current().TrackPurchase(PurchaseManager::Tracked(*offer), offer->Price());
  const auto hero = std::ranges::find(rewards, rewardHero, &Reward::Type);
  if (hero == rewards.end()) {
    ShowBought(rewards, *offer, showRewardDialog);
    for (const Reward& reward : rewards) TrackGain(reward, offer->id);
  } else if (!ShowBoughtHero(*hero)) {
    _app->GetEventManager().QueueEvent(FailPurchasedRefreshedOfferEvent);
    return;
  }
  // During a lesson, the player is not also asked to rate the game.
  if (!_app->GetFTUEManager().TriggerEvent("FeaturedPurchaseComplete") && offer->featured)
    RateMeUIHub::flagForShow("showRateMeBuyFeaturedItem", "purchasedFeaturedItem", offer->id);
  _app->GetEventManager().QueueEvent(StorePurchasedSuccessful, rewards);
}

void StoreManagerV2::TrackLatePurchase(const std::string& sku, const std::vector<Reward>& rewards) const {
  for (const auto& [id, offer] : _storeProductsById) {
    if (offer->iapPackageId != sku) continue;
    TrackingManager::Current().TrackPurchase(PurchaseManager::Tracked(*offer), {});
    for (const Reward& reward : rewards) TrackGain(reward, id);
    return;
  }
}

bool StoreManagerV2::ShowBoughtHero(const Reward& hero) const {
  if (!_app->GetProfile().CharacterManager().GetCharacterById(hero.ID)) {
    LoggingManager::LogError("Invalid character rewarded by purchase");
    return false;
  }
  TrackingManager::Current().AddHero(hero.ID, TrackingManager::st2Store, static_cast<int32_t>(hero.Amount));
  if (SkyholmState::Current()) UIHeroProfileHub::Show(hero.ID, false, false);
  return true;
}

void StoreManagerV2::ShowBought(const std::vector<Reward>& rewards, const StoreOffer& offer,
                                bool showRewardDialog) const {
  if (offer.clickAction == StoreOffer::ClickAction::GachaInfo)
    return _app->GetGachaPurchaseController().OpenGachaUI(rewards, offer.id);
  if (showRewardDialog)
    RewardsPopupHub::ShowFromRewards(rewards, RewardsFlowType::Store, "tf_store_purchase_success",
                                     offer.title);
}

// --- buying what is missing

void StoreManagerV2::GetInlinePurchaseCost(const std::string& protoID, InlinePurchaseType type,
                                           int32_t requiredAmount, int32_t rank, OnPrice onPrice) {
  const Json::Value body = Json::Value::Object({{"protoIdToPurchase", protoID},
                                                {"requiredAmount", requiredAmount},
                                                {"gameItemType", Json::NameOf(type)}});
  if (rank != -1) body.SetItem("rank", rank);
  const auto onReply = [this, onPrice](const Json::Value& result) {
    const InLinePurchaseCostData cost = InLinePurchaseCostData::FromJson(result);
    if (onPrice) return onPrice(cost);
    _app->GetEventManager().QueueEvent(GotInlinePurchaseCostEvent, cost);
  };
  _app->GetProfile().SendProfileTransaction(kServerController, kGetInlinePurchaseCost, body, {this, onReply},
                                            &SayThatRequestFailed, static_cast<bool>(onPrice));
}

// This blocks input until the reply, so that the player does not pay twice.
void StoreManagerV2::ProceedInlinePurchase(const InLinePurchaseCostData& purchase) {
  const Json::Value body = Json::Value::Object({{"gameItemProtoId", purchase.gameItemProtoId},
                                                {"gameItemType", Json::NameOf(purchase.type)},
                                                {"requiredAmount", purchase.neededAmount},
                                                {"protoIdToSpend", purchase.costType},
                                                {"amountToSpend", purchase.costAmount}});
  if (purchase.rank != -1) body.SetItem("rank", purchase.rank);
  const auto onBought = [this](const Json::Value& result) {
    const InLinePurchaseCostData bought = InLinePurchaseCostData::FromJson(result);
    TrackingManager::Current().TrackInlinePurchase({.gameItemProtoId = bought.gameItemProtoId,
                                                    .isMaterial = bought.type == InlinePurchaseType::Material,
                                                    .currencyRequired = bought.currencyRequired,
                                                    .costType = bought.costType,
                                                    .costAmount = bought.costAmount});
    _app->GetEventManager().QueueEvent(ProceedInlinePurchaseSuccessfulEvent, bought);
  };
  _app->GetProfile().SendProfileTransaction(kServerController, kProceedInlinePurchase, body, {this, onBought},
                                            &SayThatRequestFailed, true);
}

// --- the contents of an offer

void StoreManagerV2::GetPackLookIn(const StoreOffer& offer, Profile::OnReply successCallback,
                                   WhenRefused refused) {
  _app->GetProfile().SendProfileTransaction(kServerController, kGetPackLookIn,
                                            Json::Value::Object({{"id", offer.id}}),
                                            std::move(successCallback), std::move(refused));
}

void StoreManagerV2::GetCheapestEnergyPackFromCurrency(StoreProductType productType,
                                                       const Currency& currencyToLookUp,
                                                       Profile::OnReply successCallback,
                                                       Profile::OnReply failureCallback) {
  const Json::Value ids = Json::Value::Array();
  for (const Offer& offer : GetProductsByType(productType)) ids.Append(offer->id);
  const Json::Value body = Json::Value::Object({{"offerIDs", ids},
                                                {"requiredAmount", currencyToLookUp.Value},
                                                {"currencyToLookUp", currencyToLookUp.Type},
                                                {"StoreType", "GooglePlay"}});
  _app->GetProfile().SendProfileTransaction(kServerController, kGetCheapestEnergyPackFromCurrency, body,
                                            std::move(successCallback), std::move(failureCallback));
}
