#include "game/arena/PvPNodeManager.h"

#include "game/analytics/TrackingManager.h"
#include "game/arena/MapTerminalSkyholmRoom.h"
#include "game/battle/OutpostManager.h"
#include "game/cellar/ServerTime.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/MatchmakingBandPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/Reward.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/ProfilePart.h"
#include "game/profile/SuperteamInstance.h"

namespace {

const ProfilePart<PvPNodeManager> part(
    {.make = [](Profile& profile) { return std::make_unique<PvPNodeManager>(profile); },
     .load = [](PvPNodeManager& nodes, Profile&, const Json::Value& user) { nodes.Load(user); },
     .tearDown = &PvPNodeManager::Teardown});

bool IsHeld(const PvPNodeManager::Node& node) {
  return node && node->CountdownActive && !node->Paused && !node->Abandoned;
}

}  // namespace

PvPNodeManager& Profile::PvPNodeManager() {
  return part.Of(*this);
}

void PvPNodeManager::Load(const Json::Value& user) {
  Teardown();
  for (const Json::Value& record : user["ConquestStates"].Elements()) {
    const auto node = std::make_shared<PvPNodeInstance>();
    node->Load(record, _profile.Services().design.protoDB);
    _nodes.push_back(node);
  }
  for (const auto& [place, time] : user["NodeSearchTimestamps"].Members())
    _lastRefreshTimes[std::string(place)] = time.AsLong();
}

void PvPNodeManager::Teardown() {
  _nodes.clear();
  _lastRefreshTimes.clear();
}

// --- finding

PvPNodeManager::Node PvPNodeManager::FindNode(Id campaignId, Id mapId, Id nodeId) const {
  const auto found = std::ranges::find_if(_nodes, [&](const Node& node) {
    return node->CampaignId == campaignId && node->MapId == mapId && node->NodeId == nodeId;
  });
  return found == _nodes.end() ? nullptr : *found;
}

PvPNodeManager::Node PvPNodeManager::FindNode(const SuperteamInstance& superteam) const {
  const auto found = std::ranges::find_if(
      _nodes, [&](const Node& node) { return node->SuperteamId == superteam.Index && !node->Abandoned; });
  return found == _nodes.end() ? nullptr : *found;
}

std::shared_ptr<BattleInstance> PvPNodeManager::GetBattleForNode(const PvPNodeInstance& node) const {
  const auto& battles = _profile.OutpostManager().BattleInstances();
  const auto found = std::ranges::find_if(battles, [&](const auto& battle) {
    return battle->CampaignID == node.CampaignId && battle->MapID == node.MapId &&
           battle->NodeID == node.NodeId;
  });
  return found == battles.end() ? nullptr : *found;
}

std::shared_ptr<BattleInstance> PvPNodeManager::GetBattleForMapAndNode(Id mapId, Id nodeId) const {
  const auto& battles = _profile.OutpostManager().BattleInstances();
  const auto found = std::ranges::find_if(
      battles, [&](const auto& battle) { return battle->MapID == mapId && battle->NodeID == nodeId; });
  return found == battles.end() ? nullptr : *found;
}

int64_t PvPNodeManager::GetLastPvPBattleTime(Id mapId, Id nodeId) const {
  const auto found = _lastRefreshTimes.find(mapId + ":" + nodeId);
  return found == _lastRefreshTimes.end() ? 0 : found->second;
}

// --- the state of a node

bool PvPNodeManager::IsNodeTargetFound(Id mapId, Id nodeId) const {
  const std::shared_ptr<BattleInstance> battle = GetBattleForMapAndNode(mapId, nodeId);
  if (battle) _profile.OutpostManager().CurrentBattleInstance = battle;
  return battle != nullptr;
}

bool PvPNodeManager::IsNodeHarvestable(const Node& node) {
  return IsHeld(node) && node->GetTimeLeft() == 0;
}

bool PvPNodeManager::IsNodeBusy(const Node& node) {
  return IsHeld(node) && node->GetTimeLeft() > 0;
}

bool PvPNodeManager::IsNodeInGracePeriod(const Node& node) {
  return node && node->GetTimeLeft() > 0 && node->GraceTimeLeft > 0 && node->CountdownActive && !node->Paused;
}

bool PvPNodeManager::IsNodePaused(const Node& node) {
  return node && node->GetTimeLeft() > 0 && node->Paused;
}

bool PvPNodeManager::IsNodeOnCooldown(const Node& node) const {
  if (!node || !node->Abandoned) return false;
  const auto band =
      _profile.Services().design.protoDB.GetPrototype<MatchmakingBandPrototype>(node->MatchmakingBand);
  return band && ServerTime::Now - node->LastModified < band->CooldownAfterAbandon;
}

PvPNodeState PvPNodeManager::DetermineNodeState(Id mapId, Id nodeId, const Node& node) const {
  if (IsNodeOnCooldown(node)) return PvPNodeState::OnCooldown;
  if (!IsNodeTargetFound(mapId, nodeId)) return PvPNodeState::Empty;
  const int64_t lasts = _profile.Services().config.findTargetsRefreshCooldown;
  const int64_t now = App().GetNetworkManager().CurrentServerTimeUtc();
  return now < GetLastPvPBattleTime(mapId, nodeId) + lasts ? PvPNodeState::TargetFound : PvPNodeState::Empty;
}

// --- requests

void PvPNodeManager::Ask(const char* action, Id campaignId, Id mapId, Id nodeId,
                         Action<const Json::Value&> answered) {
  const Json::Value body =
      Json::Value::Object({{"CampaignId", campaignId}, {"MapId", mapId}, {"NodeId", nodeId}});
  _profile.SendProfileTransaction(OutpostManager::ServerBattleController, action, body, std::move(answered),
                                  WhenRefused::Say(), true);
}

void PvPNodeManager::HarvestNode(Id campaignId, Id mapId, Id nodeId) {
  const auto harvested = [this](const Json::Value& result) {
    for (const Json::Value& record : result.Elements()) {
      const Reward reward = Reward::FromJson(record);
      if (reward.Type == Reward::RewardCurrency)
        TrackingManager::Current().AddCurrency(reward.ID, "pvp_harvest", "", {},
                                               static_cast<int32_t>(reward.Amount));
    }
    _profile.Services().app.GetEventManager().QueueEvent(HarvestNodeEventName, result);
  };
  Ask("HarvestPvPNode", campaignId, mapId, nodeId, {this, harvested});
}

// The node counts as given up at once. The next data from the server tell whether it really is.
void PvPNodeManager::RetreatNode(Id campaignId, Id mapId, Id nodeId) {
  if (const Node node = FindNode(campaignId, mapId, nodeId)) {
    node->Abandoned = true;
    node->LastModified = ServerTime::Now;
  }
  Ask("RetreatPvPNode", campaignId, mapId, nodeId, {this, [this](const Json::Value& result) {
                                                      _profile.Services().app.GetEventManager().QueueEvent(
                                                          RetreatNodeEventName, result);
                                                    }});
}

void PvPNodeManager::ClearNode(Id campaignId, Id mapId, Id nodeId) {
  std::erase(_nodes, FindNode(campaignId, mapId, nodeId));
}

ArenaState PvPNodeManager::GetArenaDisplayState() const {
  return _profile.ProfileData().IsRoomUnlocked(MapTerminalSkyholmRoom::RoomName) ? ArenaState::Active
                                                                                 : ArenaState::Locked;
}
