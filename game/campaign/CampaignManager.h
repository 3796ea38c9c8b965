#pragma once

#include "game/campaign/EventScheduleManager.h"
#include "game/cellar/Event.h"

class OstrelApp;

// Which campaigns there are, in which order, and which of their chapters are open to the player.
// later: what the campaign map asks: where a map and the player stand among the campaigns
class CampaignManager {
 public:
  static constexpr EventName<> AvailableCampaignsUpdatedEvent{"AvailableCampaignsUpdated"};
  using Campaign = std::shared_ptr<const CampaignPrototype>;

  void Setup(const OstrelApp& app);
  void Teardown();
  EventScheduleManager& ScheduleManager() { return _scheduleManager; }

  // The visible ones. The list is made when it is first asked for.
  const std::vector<Campaign>& AvailableCampaigns();
  void RefreshCampaigns() { _orderedCampaigns.reset(); }
  // Null if it is not among them.
  Campaign GetCampaign(std::string_view campaignProtoId);
  Campaign GetCampaignForMap(std::string_view mapId);

  bool IsCampaignAvailable(const CampaignPrototype& campaign);
  bool IsCampaignVisible(const CampaignPrototype& campaign);
  bool IsCampaignComplete(const CampaignPrototype& campaign) const;
  bool IsMapAvailableInCampaign(const CampaignPrototype& campaign, int32_t mapIndex, std::string_view mapId);
  bool IsCampaignMapUnlocked(const CampaignPrototype& campaign, int32_t mapIndex, bool isNormalMap) const;
  bool IsMapCompleted(const CampaignPrototype& campaign, int32_t mapIndex, bool isNormalMap) const;

 private:
  const OstrelApp* _app = nullptr;
  std::optional<std::vector<Campaign>> _orderedCampaigns;
  EventScheduleManager _scheduleManager;
};
