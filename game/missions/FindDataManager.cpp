#include "game/missions/FindDataManager.h"

#include "game/app/Managed.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/hub/SkyholmUIController.h"

static const Managed<FindDataManager> managed({.madeAnew = true,
                                               .setUp = &FindDataManager::Setup,
                                               .tearDown = &FindDataManager::Teardown});

FindDataManager& OstrelApp::GetFindDataManager() const {
  return managed.Of(*this);
}

void FindDataManager::Setup(const OstrelApp& app) {
  _app = &app;
  app.GetEventManager().AddListener(this, SkyholmUIController::SkyholmUICreatedEvent);
}

void FindDataManager::Teardown() {
  if (const OstrelApp* app = std::exchange(_app, nullptr))
    app->GetEventManager().DetachListener(this, SkyholmUIController::SkyholmUICreatedEvent);
}

bool FindDataManager::HandleEvent(const IEvent&) {
  ClearCurrentProtoIdSearchingFor();
  return false;
}

std::optional<UserFindDataEntry> FindDataManager::Find(const std::string& protoId, int32_t rank,
                                                       int32_t findAmount) {
  CurrentProtoIdSearchingFor = {protoId, findAmount, rank};
  const auto places = _app->GetProgressionDataManager().FindDataTable().GetFindDataEntry(protoId, rank);
  if (!places) return std::nullopt;
  UserFindDataEntry entry(*_app);
  for (const FindDataTable::BattleData& place : places->BattleDataList) {
    const auto campaign = _app->GetProtoDB().GetPrototype<CampaignPrototype>(place.Campaign);
    if (campaign && campaign->Type != CampaignType::PvP) entry.AddBattleData(place);
  }
  return entry;
}
