#include "game/missions/FindDataManager.h"

#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/hub/SkyholmScreen.h"
#include "game/store/StoreManagerV2.h"

namespace {

// What has been drawn or is sold by itself must be the very item; a parcel may hold it.
bool Gives(const StoreOffer& offer, const std::string& protoId, int32_t rank) {
  if (!offer.Reward || offer.Reward->type == "LootTable") return true;
  return (!offer.randomized || offer.Reward->name == protoId) && std::max(offer.Reward->rank, 1) == rank;
}

}  // namespace

static const Managed<FindDataManager> managed({.madeAnew = true,
                                               .setUp = &FindDataManager::Setup,
                                               .tearDown = &FindDataManager::Teardown});

FindDataManager& OstrelApp::GetFindDataManager() const {
  return managed.Of(*this);
}

void FindDataManager::Setup(const OstrelApp& app) {
  // Who is back in the hub looks for nothing any more.
  _heard.On(app.GetEventManager(), SkyholmScreen::SkyholmUICreatedEvent,
            {this, &FindDataManager::ClearCurrentProtoIdSearchingFor});
}

void FindDataManager::Teardown() {
  _heard.End();
}

std::optional<UserFindDataEntry> FindDataManager::Find(const std::string& protoId, int32_t rank,
                                                       int32_t findAmount) {
  CurrentProtoIdSearchingFor = {protoId, findAmount, rank};
  const auto places = App().GetProgressionDataManager().FindDataTable().GetFindDataEntry(protoId, rank);
  if (!places) return std::nullopt;
  UserFindDataEntry entry;
  for (const FindDataTable::BattleData& place : places->BattleDataList) {
    const auto campaign = App().GetProtoDB().GetPrototype<CampaignPrototype>(place.Campaign);
    if (campaign && campaign->Type != CampaignType::PvP) entry.AddBattleData(place);
  }
  for (const Offer& offer : GetStoreOffers(protoId, rank)) entry.AddStoreData(offer);
  return entry;
}

std::vector<Offer> FindDataManager::GetStoreOffers(const std::string& protoId, int32_t rank) const {
  const StoreManagerV2& store = App().GetStoreManagerV2();
  const auto places = App().GetProgressionDataManager().FindDataTable().GetFindDataEntry(protoId, rank);
  std::vector<Offer> offers;
  for (const auto& place : places ? places->StoreOfferIDs : std::vector<FindDataTable::StoreData>()) {
    const Offer offer = store.GetOffer(place.LoottableID);
    if (!store.isOfferOutOfStock(offer) && !StoreManagerV2::IsOfferExpired(*offer) &&
        !store.IsSpecialOfferAndUnavailable(*offer) && Gives(*offer, protoId, rank))
      offers.push_back(offer);
  }
  return offers;
}
