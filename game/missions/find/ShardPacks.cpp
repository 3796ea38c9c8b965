// The store's packs with a hero's shards, for the hero's screens.
#include "game/analytics/TrackingManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ShardPrototype.h"
#include "game/heroes/HeroScreens.h"
#include "game/missions/FindDataManager.h"
#include "game/store/StoreHub.h"
#include "game/store/StoreManagerV2.h"

namespace {

// If there are none, this returns the parcels that may contain some.
std::vector<Offer> PacksOf(const std::string& hero) {
  const auto shard = HeroScreens::HeroOf(hero)->GetShardPrototype();
  const StoreManagerV2& store = App().GetStoreManagerV2();
  std::vector<Offer> packs = store.GetAllOffers();
  std::erase_if(packs, [&](const Offer& offer) {
    return !shard || !offer->Reward || offer->Reward->type != "Shard" ||
           offer->Reward->name != shard->ProtoID || store.isOfferOutOfStock(offer) ||
           StoreManagerV2::IsOfferExpired(*offer) || store.IsSpecialOfferAndUnavailable(*offer);
  });
  if (!packs.empty() || !shard) return packs;
  return App().GetFindDataManager().GetStoreOffers(shard->ProtoID, FindDataManager::ShardRank);
}

}  // namespace

bool HeroScreens::AreShardsSold(const std::string& protoId) {
  return !PacksOf(protoId).empty();
}

void HeroScreens::BuyShards(const std::string& protoId) {
  const std::vector<Offer> packs = PacksOf(protoId);
  if (packs.empty()) return;
  const auto special = std::ranges::find(packs, true, &StoreOffer::alsoInSpecialTab);
  const Offer& pack = special == packs.end() ? packs.front() : *special;
  TrackingManager::Current().TrackHeroProfileBuyShards(pack->catalogId, std::string(Json::NameOf(pack->type)),
                                                       static_cast<int32_t>(packs.size()));
  App().GetFindDataManager().ClearCurrentProtoIdSearchingFor();
  StoreHub::Show(pack->catalogId, pack->type);
}
