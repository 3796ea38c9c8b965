// Links to a place on the maps:
//
//   vorsk://focuson?zone=map&id=MAP
//   vorsk://focuson?zone=node&map=MAP&id=NODE
//   vorsk://focuson?zone=battle&map=MAP&id=BATTLE

#include "game/campaign/CampaignManager.h"
#include "game/campaign/MapFrameUIController.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"

namespace {

void GoTo(const CampaignPrototype& campaign, const std::string& mapId, const Helpers::PlaceOnMap& place) {
  if (campaign.Type == CampaignType::PvP)
    return LoggingManager::LogError("OSTRELAPP: Pvp campaign doesn't exist anymore");
  if (campaign.Type == CampaignType::SurvivalMode)
    return LoggingManager::LogError("OSTRELAPP: Survival mode campaign doesn't exist anymore");
  const int32_t difficulty = std::min(place.difficulty, static_cast<int32_t>(DifficultyLevel::Hard));
  MapFrameUIController::Show(campaign, mapId, place.nodeId, static_cast<DifficultyLevel>(difficulty));
}

}  // namespace

void CampaignManager::HandleFocusOnURLs(const std::string&, const URLHandler::Arguments& query,
                                        bool& shouldSwallowURL) {
  shouldSwallowURL = true;
  const std::string zone = URLHandler::FirstValue(query, "zone"), id = URLHandler::FirstValue(query, "id");
  if (zone != "map" && zone != "node" && zone != "battle")
    return LoggingManager::LogError("Attempt to utilize mission action with unknown zone: " + zone);
  if (!SkyholmState::Current()) return;

  const std::string mapId = zone == "map" ? id : URLHandler::FirstValue(query, "map");
  const Campaign campaign = GetPrototypeForMap(mapId);
  const auto map = _app->GetProtoDB().GetPrototype<MapPrototype>(mapId);
  const int32_t mapIndex = campaign ? GetCampaignMapIndex(*campaign, mapId) : -1;
  if (!campaign || !map || !IsCampaignMapVisible(*campaign, mapIndex)) return;
  if (zone == "map") return GoTo(*campaign, mapId, {});

  const std::optional<Helpers::PlaceOnMap> place =
      zone == "node" ? Helpers::PlaceOnMap{id} : Helpers::GetNodeAndBattleIdsFromScriptedBattle(*map, id);
  if (place && _app->GetProfile().MapStateManager().IsNodeAvailable(*map, place->nodeId))
    GoTo(*campaign, mapId, *place);
  else if (IsMapAvailableInCampaign(*campaign, mapIndex, mapId))
    GoTo(*campaign, mapId, {});  // a locked node is reached by way of the last open one
}
