#include "game/campaign/CampaignManager.h"

#include "game/cellar/ServerTime.h"
#include "game/common/Managed.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"

static const Managed<CampaignManager> managed(
    {.setUp = &CampaignManager::Setup,
     .update = [](CampaignManager& campaigns) { campaigns.ScheduleManager().OnUpdate(); },
     .tearDown = &CampaignManager::Teardown});

CampaignManager& OstrelApp::GetCampaignManager() const {
  return managed.Of(*this);
}

void CampaignManager::Setup(const OstrelApp& app) {
  _app = &app;
  _scheduleManager.Setup(app);
  _focusRoute =
      app.GetURLHandler().AddURLConfig("vorsk", "focuson", {this, &CampaignManager::HandleFocusOnURLs});
}

void CampaignManager::Teardown() {
  _scheduleManager.Teardown();
  if (_app) _app->GetURLHandler().RemoveURLConfig(_focusRoute);
  _app = nullptr;
  RefreshCampaigns();
}

const std::vector<CampaignManager::Campaign>& CampaignManager::AvailableCampaigns() {
  static const std::vector<Campaign> none;
  if (_orderedCampaigns) return *_orderedCampaigns;
  if (!_app) return none;

  std::vector<Campaign>& campaigns = _orderedCampaigns.emplace();
  for (const std::string& id : _app->GetCharacterAttributeIndex().GetAllCampaignIDs()) {
    const Campaign campaign = _app->GetProtoDB().GetPrototype<CampaignPrototype>(id);
    if (campaign && campaign->Visible) campaigns.push_back(campaign);
  }
  std::ranges::stable_sort(campaigns, {}, &CampaignPrototype::Order);
  _app->GetEventManager().QueueEvent(AvailableCampaignsUpdatedEvent);
  return campaigns;
}

CampaignManager::Campaign CampaignManager::GetCampaign(std::string_view campaignProtoId) {
  for (const Campaign& campaign : AvailableCampaigns()) {
    if (campaign->ProtoID == campaignProtoId) return campaign;
  }
  return nullptr;
}

CampaignManager::Campaign CampaignManager::GetCampaignForMap(std::string_view mapId) {
  if (mapId.empty()) return nullptr;
  for (const Campaign& campaign : AvailableCampaigns()) {
    if (campaign->GetCampaignMapForMapID(mapId)) return campaign;
  }
  return nullptr;
}

CampaignManager::Campaign CampaignManager::GetPrototypeForMap(std::string_view mapId) const {
  if (mapId.empty()) return nullptr;
  for (const std::string& id : _app->GetCharacterAttributeIndex().GetAllCampaignIDs()) {
    const Campaign campaign = _app->GetProtoDB().GetPrototype<CampaignPrototype>(id);
    if (campaign && campaign->GetCampaignMapForMapID(mapId)) return campaign;
  }
  return nullptr;
}

CampaignManager::Campaign CampaignManager::GetCurrentlyActiveCampaign(CampaignType type) {
  Campaign last;
  for (const Campaign& campaign : AvailableCampaigns()) {
    if (campaign->Type != type) continue;
    if (!IsCampaignComplete(*campaign)) return campaign;
    last = campaign;
  }
  return last;
}

int32_t CampaignManager::GetCampaignIndex(std::string_view campaignProtoId) {
  const std::vector<Campaign>& campaigns = AvailableCampaigns();
  const auto found = std::ranges::find(campaigns, GetCampaign(campaignProtoId));
  return found == campaigns.end() ? -1 : static_cast<int32_t>(found - campaigns.begin());
}

int32_t CampaignManager::GetCampaignMapIndex(const CampaignPrototype& campaign, std::string_view mapId) {
  const CampaignMap* chapter = campaign.GetCampaignMapForMapID(mapId);
  return chapter ? static_cast<int32_t>(chapter - campaign.Maps.data()) : -1;
}

int32_t CampaignManager::GetLastAvailableCampaignMapIndex(const CampaignPrototype& campaign,
                                                          int32_t mode) const {
  for (auto index = static_cast<int32_t>(campaign.Maps.size()); index-- > 0;) {
    const bool hasNoSuchMap = campaign.Maps[index].GetMapID(mode).empty();
    if (hasNoSuchMap || IsCampaignMapUnlocked(campaign, index, mode == CampaignMap::NormalMode)) return index;
  }
  return -1;
}

int32_t CampaignManager::GetNextCampaignMapIndex(const CampaignPrototype& campaign, int32_t mode) const {
  const int32_t last = GetLastAvailableCampaignMapIndex(campaign, mode);
  for (int32_t index = 0; index < last; ++index) {
    if (!IsMapCompleted(campaign, index, mode == CampaignMap::NormalMode)) return index;
  }
  return last;
}

bool CampaignManager::IsCampaignAvailable(const CampaignPrototype& campaign) {
  const Campaign required = GetCampaign(campaign.RequiredCampaign);
  if (required && !(IsCampaignComplete(*required) && IsCampaignAvailable(*required))) return false;
  return _scheduleManager.IsCampaignActive(campaign, ServerTime::Now);
}

bool CampaignManager::IsCampaignVisible(const CampaignPrototype& campaign) {
  return _scheduleManager.IsCampaignVisible(campaign, ServerTime::Now);
}

bool CampaignManager::IsCampaignComplete(const CampaignPrototype& campaign) const {
  return IsMapCompleted(campaign, static_cast<int32_t>(campaign.Maps.size()) - 1, true);
}

bool CampaignManager::IsMapAvailableInCampaign(const CampaignPrototype& campaign, int32_t mapIndex,
                                               std::string_view mapId) {
  if (!IsCampaignAvailable(campaign)) return false;
  if (campaign.AllMapsUnlocked || mapIndex == 0) return true;
  if (mapIndex < 0 || mapIndex >= std::ssize(campaign.Maps)) return false;
  return IsCampaignMapUnlocked(campaign, mapIndex, mapId == campaign.Maps[mapIndex].NormalMapID());
}

// A normal map opens when the chapter before it is complete, and a hard map when its own normal map is.
bool CampaignManager::IsCampaignMapUnlocked(const CampaignPrototype& campaign, int32_t mapIndex,
                                            bool isNormalMap) const {
  if (!isNormalMap) return IsMapCompleted(campaign, mapIndex, true);
  return mapIndex == 0 || IsMapCompleted(campaign, mapIndex - 1, true);
}

bool CampaignManager::IsMapCompleted(const CampaignPrototype& campaign, int32_t mapIndex,
                                     bool isNormalMap) const {
  if (mapIndex < 0 || mapIndex >= std::ssize(campaign.Maps)) return false;
  const CampaignMap& chapter = campaign.Maps[mapIndex];
  const auto map = _app->GetProtoDB().GetPrototype<MapPrototype>(isNormalMap ? chapter.NormalMapID()
                                                                             : chapter.HardMapID());
  return map && _app->GetProfile().MapStateManager().IsMapComplete(*map);
}

// Stays in the mode that the player has just played, if the next map is open in it.
std::string MapStateManager::GetNextChapterMapId(CampaignManager& campaigns,
                                                 const CampaignPrototype& campaign, int32_t mapIndex,
                                                 bool isPreviousMapHeroic) {
  if (mapIndex + 1 >= std::ssize(campaign.Maps)) return "";
  const CampaignMap& next = campaign.Maps.at(mapIndex + 1);
  const bool staysHeroic = isPreviousMapHeroic && !next.HardMapID().empty() &&
                           campaigns.IsMapAvailableInCampaign(campaign, mapIndex + 1, next.HardMapID());
  return staysHeroic ? next.HardMapID() : next.NormalMapID();
}
