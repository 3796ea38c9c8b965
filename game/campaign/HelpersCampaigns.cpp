#include "game/campaign/CampaignManager.h"
#include "game/common/HelpersLookups.h"

std::shared_ptr<const CampaignPrototype> Helpers::GetCampaignForMapId(CampaignManager& campaigns,
                                                                      std::string_view mapProtoId) {
  return campaigns.GetCampaignForMap(mapProtoId);
}

const CampaignMap* Helpers::GetCampaignMapForMapId(CampaignManager& campaigns, std::string_view mapProtoId) {
  const std::shared_ptr<const CampaignPrototype> campaign = campaigns.GetCampaignForMap(mapProtoId);
  return campaign ? campaign->GetCampaignMapForMapID(mapProtoId) : nullptr;
}

std::optional<Helpers::PlaceInCampaign> Helpers::GetCampaignForScriptedBattle(
    const ProtoDBManager& protoDB, CampaignManager& campaigns, std::string_view scriptedBattleId) {
  if (scriptedBattleId.empty()) return std::nullopt;
  for (const std::shared_ptr<const CampaignPrototype>& campaign : campaigns.AvailableCampaigns()) {
    for (int32_t index = 0; index < std::ssize(campaign->Maps); ++index) {
      const std::string mapId = campaign->Maps[index].GetMapIDForBattle(protoDB, scriptedBattleId);
      if (!mapId.empty() && campaigns.IsMapAvailableInCampaign(*campaign, index, mapId)) {
        return PlaceInCampaign{campaign, index, mapId};
      }
    }
  }
  return std::nullopt;
}
