// What the start of a battle needs to know about the maps.
#include "game/battle/OutpostManager.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/MapSkyholmRoom.h"
#include "game/cellar/OptionsManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"

bool OutpostManager::IsOnOpenMap(Id scriptedBattleId) const {
  CampaignManager& campaigns = App().GetCampaignManager();
  const auto place = Helpers::GetCampaignForScriptedBattle(App().GetProtoDB(), campaigns, scriptedBattleId);
  return place && campaigns.ScheduleManager().IsCampaignWithBattleIDActive(*place->campaign, ServerTime::Now,
                                                                           scriptedBattleId);
}

void OutpostManager::GetNextCampaignAndMap(const OstrelApp& app, std::string& campaignID, std::string& mapID,
                                           bool forceHeroicMode) {
  CampaignManager& campaigns = app.GetCampaignManager();
  const CampaignManager::Campaign story = campaigns.GetCurrentlyActiveCampaign(CampaignType::Normal);
  if (!story || story->Maps.empty()) return;
  OptionsManager& options = app.GetOptionsManager();
  int32_t mode = forceHeroicMode ? CampaignMap::HardMode : MapSkyholmRoom::GetLastUsedCampaignMode(options);
  if (mode != CampaignMap::NormalMode && campaigns.GetLastAvailableCampaignMapIndex(*story, mode) < 0) {
    mode = CampaignMap::NormalMode;
    MapSkyholmRoom::SetLastUsedCampaignMode(options, mode);
  }
  campaignID = story->ProtoID;
  mapID = story->Maps[std::max(campaigns.GetNextCampaignMapIndex(*story, mode), 0)].GetMapID(mode);
}
