#include "game/store/StoreManagerV2.h"

#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/Managed.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/KnownIds.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/ProfilePart.h"
#include "game/store/payment/PurchaseManager.h"
#include "game/system/OnlineTroubles.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/popups/HelpersPopups.h"

static const Managed<StoreManagerV2> managed({.setUp = &StoreManagerV2::Setup,
                                              .tearDown = &StoreManagerV2::Teardown});

StoreManagerV2& OstrelApp::GetStoreManagerV2() const {
  return managed.Of(*this);
}

namespace {

// Loads the store's part of the player's data together with the rest.
struct PlayersStore {
  static void Load(PlayersStore&, Profile&, const Json::Value& user) {
    const Ref<OstrelApp> app = OstrelApp::Instance();
    if (!app) return;
    app->GetStoreManagerV2().LoadProfileData(user["ProfileData"]);
    app->GetStoreManagerV2().LoadSpecialOffer(user["SpecialOfferData"]);
  }
};
const ProfilePart<PlayersStore> part({.make = [](Profile&) { return std::make_unique<PlayersStore>(); },
                                      .load = &PlayersStore::Load});

// A single item, or a drawn one, must be exactly the wanted one. A parcel only has to be able to contain it.
bool Gives(const StoreOffer& offer, const std::string& protoId, int32_t rank) {
  if (!offer.Reward || offer.Reward->type == "LootTable") return true;
  return (!offer.randomized || offer.Reward->name == protoId) && std::max(offer.Reward->rank, 1) == rank;
}

Json::Value ForThisStore() {
  return Json::Value::Object({{"type", "GooglePlay"}});
}

}  // namespace

void StoreManagerV2::Teardown() {
  _storeProductsById.clear();
  _storeProductsByType.clear();
  _specialsTab.clear();
  _specialOffers.clear();
  _renewal.Cancel();
  _refreshOfferInFlight = false;
  _app = nullptr;
}

void StoreManagerV2::LoadProfileData(const Json::Value& profileData) {
  _seenStoreToday = profileData["SeenStoreToday"].AsBoolean();
  _storeRefreshesByTab.clear();
  for (const auto& [tab, count] : profileData["StoreRefreshData"].Members())
    _storeRefreshesByTab[std::string(tab)] = count.AsInt();
}

void StoreManagerV2::SendSeenStoreToday() {
  const Profile::OnReply nothing = [](const Json::Value&) {};
  _app->GetProfile().SendProfileTransaction(kServerController, SetSeenStoreToday, Json::Value::Object(),
                                            nothing, nothing);
}

// --- loading the offers

void StoreManagerV2::RefreshOffers(Action<> callback, Action<> onGivenUp) {
  const auto onOffers = [this, callback](const Json::Value& offers) {
    Rebuild(offers);
    callback();
  };
  const auto onFailure = [this, callback, onGivenUp](const Json::Value& error) {
    if (_app && _app->GetOnlineTroubles().IsSentAgain(error)) return;
    if (callback.FellSilent()) return;  // the player has left the market
    const auto again = [this, callback, onGivenUp] { RefreshOffers(callback, onGivenUp); };
    Helpers::ShowRetryErrorPopup("tf_cant_get_store_offers", {this, again}, true, onGivenUp);
  };
  _app->GetProfile().SendProfileTransaction(kServerController, kGetOffers, ForThisStore(), {this, onOffers},
                                            {this, onFailure});
}

// An offer that has only just ended may still be in a reply that is on its way.
void StoreManagerV2::WaitForFirstEnd() {
  constexpr int64_t justNow = 5;
  int64_t end = NextDraw();
  for (const auto& [id, offer] : _storeProductsById) {
    if (offer->endTime > ServerTime::Now - justNow) end = std::min(end, offer->endTime);
  }
  _renewal.Ask(end + 1, {this, &StoreManagerV2::Renew});
}

// The player has not asked for this, so a failure is not shown.
void StoreManagerV2::Renew() {
  const auto onOffers = [this](const Json::Value& offers) {
    Rebuild(offers);
    _app->GetEventManager().TriggerEvent(OffersRenewed);
  };
  _app->GetProfile().SendProfileTransaction(kServerController, kGetOffers, ForThisStore(), {this, onOffers},
                                            WhenRefused::Note());
}

void StoreManagerV2::LoadIAPCatalog(Action<> onCatalogLoaded) {
  const auto askForPrices = [this, onCatalogLoaded] { RequestInAppProductData(true, onCatalogLoaded); };
  RefreshOffers({this, askForPrices}, onCatalogLoaded);
}

void StoreManagerV2::RequestInAppProductData(bool finishPendingTransaction, Action<> callback) {
  std::vector<std::shared_ptr<PurchaseItem>> catalog;
  for (const auto& [id, offer] : _storeProductsById) {
    if (offer->IsIAP()) catalog.push_back(std::make_shared<PurchaseItem>(offer->iapPackageId));
  }
  if (catalog.empty()) return callback();
  _app->GetPurchaseManager().RequestProductData(std::move(catalog), std::move(callback),
                                                finishPendingTransaction);
}

// --- the catalogue

void StoreManagerV2::Rebuild(const Json::Value& offers) {
  _storeProductsById.clear();
  _storeProductsByType.clear();
  _specialsTab.clear();
  int32_t index = 0;
  for (const Json::Value record : offers.Elements()) {
    const auto offer = std::make_shared<const StoreOffer>(record);
    if (offer->IsCustomizedOffer)
      TrackingManager::Current().TrackCustomizedOfferSeen(offer->id, offer->endTime - ServerTime::Now);
    if (offer->catalogId.empty()) {
      LoggingManager::LogWarning("Skipping an offer for an unknown product with a null catalog ID (index " +
                                 std::to_string(index) + ")");
    } else {
      AddOffer(offer);
    }
    ++index;
  }
  const auto highestFirst = std::greater<int32_t>();
  const auto place = [](const Offer& offer) { return offer->SortingIndex; };
  std::ranges::stable_sort(_specialsTab, highestFirst, place);
  for (auto& [type, products] : _storeProductsByType) std::ranges::stable_sort(products, highestFirst, place);
  WaitForFirstEnd();
}

void StoreManagerV2::AddOffer(const Offer& offer) {
  if (!_storeProductsById.emplace(offer->id, offer).second) LoggingManager::LogError("-*-*-* Double offer");
  if (offer->alsoInSpecialTab) _specialsTab.push_back(offer);
  _storeProductsByType[offer->type].push_back(offer);
}

Offer StoreManagerV2::GetOffer(const std::string& id) const {
  const auto found = _storeProductsById.find(id);
  return found == _storeProductsById.end() ? nullptr : found->second;
}

std::vector<Offer> StoreManagerV2::GetProductsByType(StoreProductType type) const {
  if (type == StoreProductType::Special) return _specialsTab;
  const auto found = _storeProductsByType.find(type);
  return found == _storeProductsByType.end() ? std::vector<Offer>() : found->second;
}

std::vector<Offer> StoreManagerV2::GetAllOffers() const {
  std::vector<Offer> all;
  for (const auto& [id, offer] : _storeProductsById) all.push_back(offer);
  return all;
}

std::vector<Offer> StoreManagerV2::OffersWith(const std::string& protoId, int32_t rank) const {
  const auto places = _app->GetProgressionDataManager().FindDataTable().GetFindDataEntry(protoId, rank);
  std::vector<Offer> offers;
  for (const auto& place : places ? places->StoreOfferIDs : std::vector<FindDataTable::StoreData>()) {
    const Offer offer = GetOffer(place.LoottableID);
    if (!isOfferOutOfStock(offer) && !IsOfferExpired(*offer) && !IsSpecialOfferAndUnavailable(*offer) &&
        Gives(*offer, protoId, rank))
      offers.push_back(offer);
  }
  return offers;
}

// The last offer decides, because plain offers come after the parcels that may contain the same item. But the
// special tab wins if it has one of them. Offers for a limited time have no tab of their own.
StoreProductType StoreManagerV2::GetTab(const Reward& reward) const {
  if (reward.Type != Reward::RewardCurrency && reward.Type != Reward::RewardShard &&
      reward.Type != Reward::RewardMaterial)
    return StoreProductType::Special;

  // Currencies may be given by name. Parcels do not count for them, even if they may contain some.
  const bool isMoney = reward.Type == Reward::RewardCurrency;
  const std::string money = isMoney ? CostManager::GetCurrencyProtoFromCurrency(reward.ID) : "";
  std::optional<StoreProductType> tab;
  for (const Offer& offer : OffersWith(money.empty() ? reward.ID : money, reward.Rank)) {
    if (isMoney && offer->clickAction == StoreOffer::ClickAction::GachaInfo) continue;
    if (offer->alsoInSpecialTab) return StoreProductType::Special;
    if (offer->type != StoreProductType::SpecialOffer) tab = offer->type;
  }
  if (tab) return *tab;

  if (reward.ID == Currency::HeroPoints || reward.ID == Currency::Tempus) return StoreProductType::Currency;
  if (reward.ID == Currency::PvPProto || reward.ID == Currency::AllianceProto)
    return StoreProductType::Social;
  return StoreProductType::Special;
}

bool StoreManagerV2::IsOfferExpired(const StoreOffer& offer) {
  return offer.expires() && ServerTime::Now >= offer.endTime;
}

int64_t StoreManagerV2::NextDraw() const {
  const int64_t length = std::max<int32_t>(_app->GetGlobalConfig().StoreSocialTabRollOver, 1) * int64_t{3600};
  return (ServerTime::Now / length + 1) * length;
}

bool StoreManagerV2::isOfferOutOfStock(const Offer& offer) const {
  if (!offer) return true;
  return offer->isPurchaseLimited() &&
         !_app->GetProfile().ProfileData().CanPurchaseOffer(offer->id, offer->purchaseLimit);
}

Offer StoreManagerV2::ForPlayer(const Offer& offer) const {
  if (!offer || offer->id != KnownIds::Current().firstPurchase || !offer->cost ||
      _app->GetProfile().ProfileData().HasSeen(FTUESeenFlags::FTUEStore))
    return offer;
  const auto gift = std::make_shared<StoreOffer>(*offer);
  gift->cost->MakeFree();
  return gift;
}
