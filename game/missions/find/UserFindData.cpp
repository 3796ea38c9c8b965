#include "game/missions/find/UserFindData.h"

#include "game/campaign/CampaignManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"

namespace {

// What makes a source useful, the most important first. The lowest bits keep the order of adding.
enum UserFindDataSort : uint32_t {
  Store = 1u << 30,
  Battle = 1u << 29,
  Mission = 1u << 28,
  LimitedTime = 1u << 27,
  Featured = 1u << 26,  // on a normal map
  Unlocked = 1u << 25,
  Locked = 1u << 24,
  EventActive = 1u << 23,
  EventInactive = 1u << 22,
};

uint32_t RankOf(const UserFindBattleData& source) {
  return Battle | (source.isNodeAvailable ? Unlocked : Locked) |
         (source.isCampaignMapLocked ? EventInactive : EventActive) |
         (source.IsLiveEvent() ? LimitedTime : 0u) | (source.mode == CampaignMap::NormalMode ? Featured : 0u);
}

}  // namespace

void UserFindDataEntry::AddBattleData(const FindDataTable::BattleData& place) {
  if (place.OnlyFirst && App().GetProfile().MapStateManager().IsBattleComplete(place.ProtoID)) return;
  const ProtoDBManager& records = App().GetProtoDB();
  CampaignManager& campaigns = App().GetCampaignManager();
  const auto source = std::make_shared<UserFindBattleData>();
  source->campaign = records.GetPrototype<CampaignPrototype>(place.Campaign);
  source->map = records.GetPrototype<MapPrototype>(place.Map);
  source->battle = records.GetPrototype<ScriptedBattlePrototype>(place.ProtoID);
  if (!source->campaign || !source->map || !source->battle || !campaigns.IsCampaignVisible(*source->campaign))
    return;
  source->mapIndex = CampaignManager::GetCampaignMapIndex(*source->campaign, place.Map);
  if (source->mapIndex < 0) return;
  source->mode = source->Chapter().GetModeForMapID(place.Map);
  if (source->mode != CampaignMap::NormalMode && source->IsLiveEvent()) return;
  source->arena = records.GetPrototype<ArenaPrototype>(source->battle->Arena);
  source->mapNode = place.Node;
  source->percentage = place.Percentage;
  source->isOnlyFirst = place.OnlyFirst;
  SetLocks(*source);
  const uint32_t rank = RankOf(*source);
  Add(source, rank);
}

void UserFindDataEntry::AddStoreData(const Offer& offer) {
  const auto source = std::make_shared<UserFindStoreData>();
  source->offer = offer;
  Add(source, Store);
}

void UserFindDataEntry::SetLocks(UserFindBattleData& source) const {
  CampaignManager& campaigns = App().GetCampaignManager();
  Profile& player = App().GetProfile();
  const bool isRoomOpen = !source.IsLiveEvent() || CampaignPrototype::IsCampaignEventRoomUnlocked(
                                                       player.ProfileData(), source.campaign->SubType);
  if (!isRoomOpen) return;  // it counts as neither available nor closed
  const MapStateManager& progress = player.MapStateManager();
  source.isNodeAvailable = progress.IsNodeAvailable(*source.map, source.mapNode) &&
                           progress.IsEasierBattleWon(*source.map, source.mapNode, source.battle->ProtoID);
  source.isCampaignMapLocked = source.IsLiveEvent()
                                   ? !campaigns.ScheduleManager().IsCampaignWithMapActive(
                                         *source.campaign, source.map->ProtoID, ServerTime::Now)
                                   : !campaigns.IsCampaignMapUnlocked(*source.campaign, source.mapIndex,
                                                                      source.mode == CampaignMap::NormalMode);
}

void UserFindDataEntry::Add(std::shared_ptr<IUserFindData> source, uint32_t rank) {
  source->sortKey = static_cast<int32_t>(rank | (_findData.size() & 0xFFFF));
  _findData.push_back(std::move(source));
  _isSorted = false;
}

const std::vector<UserFindDataEntry::Source>& UserFindDataEntry::FindData() {
  if (!std::exchange(_isSorted, true))
    std::ranges::sort(_findData, std::greater(), [](const Source& source) { return source->sortKey; });
  return _findData;
}
