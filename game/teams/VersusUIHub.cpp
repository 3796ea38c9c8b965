#include "game/teams/VersusUIHub.h"

#include "game/analytics/TrackingManager.h"
#include "game/app/OstrelApp.h"
#include "game/campaign/MapStateManager.h"
#include "game/cellar/URLHandler.h"
#include "game/common/Helpers.h"

VersusScreenParams VersusUIHub::GenerateParams(const std::string& scriptedBattleId) {
  const OstrelApp& app = *OstrelApp::Instance();
  VersusScreenParams params{.isBattle = true, .scriptedBattleID = scriptedBattleId};
  const auto place =
      Helpers::GetCampaignForScriptedBattle(app.GetProtoDB(), app.GetCampaignManager(), scriptedBattleId);
  if (!place) return params;
  params.campaignType = place->campaign->Type;
  params.meetsHeroicCheck =
      place->mapID == MapStateManager::GetHeroicMapId(*place->campaign, place->mapIndex);
  return params;
}

void VersusUIHub::Show(const VersusScreenParams& params) {
  TrackingManager::Current().TrackUINavigationEntered("game", "versus");
  OstrelApp::Instance()->GetURLHandler().HandleURL(
      "ui://show?uikey=versus&uirollback=safe&uitransition=FadeOutInViaBlack&uilayer=DefaultScreenLayer&" +
      params.ToQuery());
}
