#include "game/missions/FindDataManager.h"

#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/hub/SkyholmScreen.h"
#include "game/store/StoreManagerV2.h"

static const Managed<FindDataManager> finds({.madeAnew = true,
                                             .setUp = &FindDataManager::Setup,
                                             .tearDown = &FindDataManager::Teardown});

FindDataManager& OstrelApp::GetFindDataManager() const {
  return finds.Of(*this);
}

void FindDataManager::Setup(const OstrelApp& app) {
  // Coming home ends the search.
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
  return App().GetStoreManagerV2().OffersWith(protoId, rank);
}
