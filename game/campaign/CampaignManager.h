#pragma once

#include "game/cellar/Event.h"
#include "game/cellar/URLHandler.h"
#include "game/events/EventScheduleManager.h"

class OstrelApp;

// The campaigns, their order, and which of their chapters are open to the player.
class CampaignManager : public Tracked {
 public:
  static constexpr EventName<> AvailableCampaignsUpdatedEvent{"AvailableCampaignsUpdated"};
  using Campaign = std::shared_ptr<const CampaignPrototype>;

  void Setup(const OstrelApp& app);
  void Teardown();
  EventScheduleManager& ScheduleManager() { return _scheduleManager; }

  // The visible campaigns. The list is made when it is first needed.
  const std::vector<Campaign>& AvailableCampaigns();
  void RefreshCampaigns() { _orderedCampaigns.reset(); }
  // Null if it is not among them.
  Campaign GetCampaign(std::string_view campaignProtoId);
  Campaign GetCampaignForMap(std::string_view mapId);
  Campaign GetPrototypeForMap(std::string_view mapId) const;  // finds invisible campaigns, too
  Campaign GetCurrentlyActiveCampaign(CampaignType type);     // the first incomplete one, or else the last

  // These return -1 if there is none.
  int32_t GetCampaignIndex(std::string_view campaignProtoId);
  static int32_t GetCampaignMapIndex(const CampaignPrototype& campaign, std::string_view mapId);
  int32_t GetLastAvailableCampaignMapIndex(const CampaignPrototype& campaign, int32_t mode) const;
  // The first open one that is not finished, or else the last. Heroic maps open long before they can be won.
  int32_t GetNextCampaignMapIndex(const CampaignPrototype& campaign, int32_t mode) const;

  bool IsCampaignAvailable(const CampaignPrototype& campaign);
  bool IsCampaignVisible(const CampaignPrototype& campaign);
  bool IsCampaignMapVisible(const CampaignPrototype& campaign, int32_t /*mapIndex*/) {
    return IsCampaignVisible(campaign);
  }
  bool IsCampaignComplete(const CampaignPrototype& campaign) const;
  bool IsMapAvailableInCampaign(const CampaignPrototype& campaign, int32_t mapIndex, std::string_view mapId);
  bool IsCampaignMapUnlocked(const CampaignPrototype& campaign, int32_t mapIndex, bool isNormalMap) const;
  bool IsMapCompleted(const CampaignPrototype& campaign, int32_t mapIndex, bool isNormalMap) const;

 private:
  // MapFocusLinks.cpp
  void HandleFocusOnURLs(const std::string& url, const URLHandler::Arguments& query, bool& shouldSwallowURL);

  URLHandler::URLConfigHandle _focusRoute;
  const OstrelApp* _app = nullptr;  // between Setup and Teardown
  std::optional<std::vector<Campaign>> _orderedCampaigns;
  EventScheduleManager _scheduleManager;
};
