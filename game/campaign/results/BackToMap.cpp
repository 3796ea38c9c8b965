// The way from a battle's results back to its map.
#include "game/battle/results/RewardsV2UIController.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapSkyholmRoomParams.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/ui/kit/widgets/UIButton.h"

void RewardsV2UIController::OnBack() {
  if (!backToMap->isClickEnabled) return OnGoHome();  // for the back key, if going home is the only way on
  RememberPlace();
  const auto params = std::make_shared<MapSkyholmRoomParams>();
  params->comingBackToMap =
      Results().IsPVP ? ReturningToMapType::FromPvPBattle : ReturningToMapType::FromBattle;
  LeaveToRoom("MapRoom", params);
}

// The way back leads to the node that was shown last, but a battle may have been started from elsewhere.
void RewardsV2UIController::RememberPlace() const {
  const auto map = App().GetProtoDB().GetPrototype<MapPrototype>(_mapId);
  const auto place =
      map ? Helpers::GetNodeAndBattleIdsFromScriptedBattle(*map, Results().ScriptedBattleID) : std::nullopt;
  if (!place) return;
  OptionsManager& options = App().GetOptionsManager();
  options.SetStringSlow(MapManager::PreviousCampaignKey, _campaign->ProtoID);
  options.SetStringSlow(MapManager::PreviousMapKey, _mapId);
  options.SetStringSlow(MapManager::PreviousNodeKey, place->nodeId);
}
