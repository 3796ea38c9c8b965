#include "game/profile/MapStateManager.h"

#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/profile/ProfilePart.h"
#include "json/Converter.h"

static const ProfilePart<MapStateManager> part(
    {.make =
         [](Profile& profile) {
           return std::make_unique<MapStateManager>(profile.Services().design.protoDB);
         },
     .load =
         [](MapStateManager& maps, Profile& profile, const Json::Value& user) {
           const bool isLogin = !maps.HasLoaded();
           maps.Load(user["MapStateData"]);
           if (isLogin) maps.MarkMapStateRead();  // earlier victories are not news
           maps.LoadPveNodeData(user["PveNodeStateData"]);
           maps.ForceUnlockAll = profile.BearsDevelopersName(Profile::EENodeUnlockKey);
         },
     .tearDown = &MapStateManager::Teardown});

MapStateManager& Profile::MapStateManager() {
  return part.Of(*this);
}

namespace {

using Table = MapStateManager::Table;

bool IsNews(const Table& known, const Table::value_type& entry) {
  const auto found = known.find(entry.first);
  return found == known.end() || found->second != entry.second;
}

// The map plays only the latest change, so a new state replaces the current one, which becomes the previous.
void Advance(Table& previous, Table& current, const Json::Value& record) {
  Table server = Json::Converter::AsObjectDictionary<int32_t>(record, &Json::Value::AsInt);
  if (previous.empty() || MapStateManager::HasMapStateChangeFromServer(current, server)) {
    previous = std::exchange(current, std::move(server));
  }
}

std::span<const std::string> DependenciesOf(const MapPrototype& map, std::string_view nodeId) {
  const auto rule = map.Dependencies.find(nodeId);
  if (rule == map.Dependencies.end()) return {};
  return rule->second.Dependencies;
}

bool HoldsLastBattle(const std::vector<std::string>& ids, const MapPrototype& map, std::string_view nodeId) {
  const auto battles = MapProgress::BattlesOf(map, nodeId);
  return std::ranges::count(ids, battles.empty() ? std::string_view() : battles.back()) > 0;
}

const CampaignMap* ChapterAt(const CampaignPrototype& campaign, int32_t index) {
  return index >= 0 && index < std::ssize(campaign.Maps) ? &campaign.Maps[index] : nullptr;
}

}  // namespace

void MapStateManager::Load(const Json::Value& record) {
  if (record.IsNull()) return;
  _hasLoaded = true;
  Advance(_previous.completions, _current.completions, record["MapState"]);
  Advance(_previous.ratings, _current.ratings, record["BattleRating"]);
  _serverMapStateExpirations =
      Json::Converter::AsObjectDictionary<int64_t>(record["Expiration"], &Json::Value::AsLong);
}

void MapStateManager::LoadPveNodeData(const Json::Value& battles) {
  if (battles.IsNull()) return;
  _previousPveNodeState = std::exchange(_currentPveNodeState, Json::Converter::AsStringList(battles));
}

void MapStateManager::Teardown() {
  _current = _previous = {};
  _serverMapStateExpirations.clear();
  _currentPveNodeState.clear();
  _previousPveNodeState.clear();
  ForceUnlockAll = _hasLoaded = false;
}

// --- whole tables

void MapStateManager::ForeachMapStateExpiration(const Action<const std::string&, int64_t>& visit) const {
  for (const auto& [map, time] : _serverMapStateExpirations) visit(map, time);
}

void MapStateManager::ForearchMapState(const Action<const std::string&, int32_t>& visit) const {
  for (const auto& [battle, count] : _current.completions) visit(battle, count);
}

void MapStateManager::ForearchPreviousMapState(const Action<const std::string&, int32_t>& visit) const {
  for (const auto& [battle, count] : _previous.completions) visit(battle, count);
}

bool MapStateManager::HasMapStateChanged(Table& stateDiff) const {
  stateDiff.clear();
  for (const auto& entry : _current.completions) {
    if (IsNews(_previous.completions, entry)) stateDiff[entry.first] = entry.second;
  }
  return !stateDiff.empty();
}

bool MapStateManager::HasMapStateChangeFromServer(const Table& localState, const Table& serverState) {
  return localState.size() != serverState.size() ||
         std::ranges::any_of(serverState, [&](const auto& entry) { return IsNews(localState, entry); });
}

// --- nodes

MapNodeState MapStateManager::GetNodeState(const Map& map, NodeId nodeId) const {
  return ForceUnlockAll ? MapNodeState::Available : _current.StateOf(map, nodeId, GetTotalBattles());
}

MapNodeState MapStateManager::GetPreviousNodeState(const Map& map, NodeId nodeId) const {
  return _previous.StateOf(map, nodeId, GetTotalBattles());
}

bool MapStateManager::IsNodeVisible(const Map& map, NodeId nodeId) const {
  const auto isReached = [&](NodeId id) { return GetNodeState(map, id) != MapNodeState::Locked; };
  const std::span<const std::string> before = DependenciesOf(map, nodeId);
  return isReached(nodeId) || before.empty() || std::ranges::any_of(before, isReached);
}

bool MapStateManager::IsRewardCollected(const Map& map, NodeId nodeId) const {
  return HoldsLastBattle(_currentPveNodeState, map, nodeId);
}

bool MapStateManager::WasRewardCollected(const Map& map, NodeId nodeId) const {
  return HoldsLastBattle(_previousPveNodeState, map, nodeId);
}

int32_t MapStateManager::GetNumBattlesOnNode(const Map& map, NodeId nodeId) {
  return static_cast<int32_t>(MapProgress::BattlesOf(map, nodeId).size());
}

bool MapStateManager::IsEasierBattleWon(const Map& map, NodeId nodeId, BattleId battleId) const {
  const std::vector<std::string> battles = GetBattleIdsOnNode(map, nodeId);
  const auto battle = std::ranges::find(battles, battleId);
  return battle != battles.end() && (battle == battles.begin() || IsBattleComplete(*std::prev(battle)));
}

std::vector<std::string> MapStateManager::GetBattleIdsOnNode(const Map& map, NodeId nodeId) {
  const auto battles = MapProgress::BattlesOf(map, nodeId);
  return {battles.begin(), battles.end()};
}

// --- maps

std::vector<std::string> MapStateManager::GetVisibleNodesInCheckpoint(const Map& map) const {
  std::vector<std::string> visible;
  AddVisibleNodes(map, *MapTreeNode::CreateFromMap(map), visible);
  for (const auto& [nodeId, rule] : map.Dependencies) {
    if (rule.Dependencies.empty()) visible.push_back(nodeId);
  }
  return visible;
}

void MapStateManager::AddVisibleNodes(const Map& map, const MapTreeNode& parent,
                                      std::vector<std::string>& visible) const {
  for (const auto& child : parent.childNodes) {
    const auto node = map.Nodes.find(child->nodeId);
    if (node != map.Nodes.end() && !node->second.Hidden) {
      visible.push_back(child->nodeId);
      const MapNodeState state = GetNodeState(map, child->nodeId);
      const bool isWon = state == MapNodeState::Complete || state == MapNodeState::FullyComplete;
      if (node->second.MiniBoss && !isWon) return;
    }
    AddVisibleNodes(map, *child, visible);
  }
}

std::string MapStateManager::GetLastAvailableNode(const CampaignPrototype& campaign, const Map& map) const {
  if (campaign.Type == CampaignType::PvP || campaign.Type == CampaignType::SurvivalMode) return map.RootNode;
  std::set<std::string> tried;
  const std::string found = FindAvailableNode(map, map.BossNode, tried);
  return found.empty() ? map.BossNode : found;
}

std::string MapStateManager::FindAvailableNode(const Map& map, const std::string& nodeId,
                                               std::set<std::string>& tried) const {
  if (!tried.insert(nodeId).second) return "";
  if (GetNodeState(map, nodeId) == MapNodeState::Available) return nodeId;
  for (const std::string& before : DependenciesOf(map, nodeId)) {
    if (std::string found = FindAvailableNode(map, before, tried); !found.empty()) return found;
  }
  return "";
}

std::string MapStateManager::GetNodeIdForBattle(const Map& map, BattleId battleId) {
  for (const auto& [nodeId, node] : map.Nodes) {
    if (std::ranges::find(node.Battles, battleId) != node.Battles.end()) return nodeId;
  }
  return "";
}

std::string MapStateManager::GetNextBattle(const Map& map, BattleId battleId) {
  const std::string fought = GetNodeIdForBattle(map, battleId);
  std::string aside;
  for (const auto& [nodeId, node] : map.Nodes) {
    if (std::ranges::count(DependenciesOf(map, nodeId), fought) == 0 || node.Battles.empty()) continue;
    if (!IsDeadEnd(map, nodeId)) return node.Battles.front();
    if (aside.empty()) aside = node.Battles.front();
  }
  return aside;
}

bool MapStateManager::IsDeadEnd(const Map& map, NodeId nodeId) {
  return nodeId != map.BossNode && std::ranges::none_of(map.Dependencies, [&](const auto& rule) {
           return std::ranges::count(rule.second.Dependencies, nodeId) > 0;
         });
}

// --- chapters

std::string MapStateManager::GetHeroicMapId(const CampaignPrototype& campaign, int32_t mapIndex) {
  const CampaignMap* chapter = ChapterAt(campaign, mapIndex);
  return chapter ? chapter->HardMapID() : "";
}

bool MapStateManager::IsEndOfChapter(const CampaignPrototype& campaign, int32_t mapIndex,
                                     BattleId battleId) const {
  const CampaignMap* chapter = ChapterAt(campaign, mapIndex);
  if (campaign.Type != CampaignType::Normal || !chapter) return false;
  const auto map = _protoDB.GetPrototype<MapPrototype>(chapter->GetMapIDForBattle(_protoDB, battleId));
  if (!map) return false;
  const auto bossBattles = MapProgress::BattlesOf(*map, map->BossNode);
  return !bossBattles.empty() && bossBattles.front() == battleId;
}

bool MapStateManager::IsNewChapterUnlocked(const CampaignPrototype& campaign, int32_t mapIndex,
                                           BattleId battleId) const {
  return IsEndOfChapter(campaign, mapIndex, battleId) && ChapterAt(campaign, mapIndex + 1) &&
         campaign.Maps[mapIndex].GetMapIDForBattle(_protoDB, battleId) !=
             GetHeroicMapId(campaign, mapIndex) &&
         GetNumBattlesCompleted(battleId) == 1;
}
