#pragma once

#include <set>

#include "engine/base/Action.h"
#include "game/profile/MapProgress.h"

class CampaignManager;
class CampaignPrototype;

// The player's progress in the campaigns, in two states: the current one, and the previous one, which the map
// showed last. The map draws the previous state, plays the changes and then marks them as read.
class MapStateManager {
 public:
  static constexpr int32_t MaxBattleRating = 3;

  using Map = MapPrototype;
  using NodeId = std::string_view;
  using BattleId = std::string_view;
  using Table = MapProgress::Table;

  explicit MapStateManager(const ProtoDBManager& protoDB) : _protoDB(protoDB) {}
  void Load(const Json::Value& record);
  void LoadPveNodeData(const Json::Value& battles);
  bool HasLoaded() const { return _hasLoaded; }
  void MarkMapStateRead() { _previous = _current; }
  void Teardown();

  bool ForceUnlockAll = false;  // every node is available

  // --- whole tables
  void ForeachMapStateExpiration(const Action<const std::string&, int64_t>& visit) const;  // by map
  static bool HasMapStateChangeFromServer(const Table& localState, const Table& serverState);

  // --- battles
  bool IsBattleComplete(BattleId battleId) const {
    return MapProgress::Of(_current.completions, battleId) > 0;
  }
  int32_t GetNumBattlesCompleted(BattleId battleId) const {
    return MapProgress::Of(_current.completions, battleId);
  }
  int32_t GetRatingForBattle(BattleId battleId) const { return MapProgress::Of(_current.ratings, battleId); }
  int32_t GetTotalBattles() const { return _current.BattlesWon(); }
  int32_t GetBattleRatingForBattle(BattleId battleId) const { return GetRatingForBattle(battleId); }

  // --- nodes
  int32_t GetRatingForFirstBattleOnNode(const Map& map, NodeId nodeId) const {
    return _current.FirstRating(map, nodeId);
  }
  int32_t GetPreviousRatingForFirstBattleOnNode(const Map& map, NodeId nodeId) const {
    return _previous.FirstRating(map, nodeId);
  }
  bool IsNodeAvailable(const Map& map, NodeId nodeId) const {
    return _current.IsOpen(map, nodeId, GetTotalBattles());
  }
  // The battles of a node open one after the other.
  bool IsEasierBattleWon(const Map& map, NodeId nodeId, BattleId battleId) const;
  MapNodeState GetNodeState(const Map& map, NodeId nodeId) const;
  MapNodeState GetPreviousNodeState(const Map& map, NodeId nodeId) const;
  static std::vector<std::string> GetBattleIdsOnNode(const Map& map, NodeId nodeId);

  // --- maps
  bool IsMapComplete(const Map& map) const { return _current.BattlesWon(map, map.BossNode) > 0; }
  // Up to the first mini-boss that is not beaten yet. A node that can be reached in two ways is listed twice.
  std::vector<std::string> GetVisibleNodesInCheckpoint(const Map& map) const;
  // The node to show first.
  std::string GetLastAvailableNode(const CampaignPrototype& campaign, const Map& map) const;
  // Each "" if there is none.
  static std::string GetNodeIdForBattle(const Map& map, BattleId battleId);
  static std::string GetNextBattle(const Map& map, BattleId battleId);  // prefers ways that lead on
  static bool IsDeadEnd(const Map& map, NodeId nodeId);

  // --- chapters, by their place in the campaign
  static std::string GetHeroicMapId(const CampaignPrototype& campaign, int32_t mapIndex);
  bool IsEndOfChapter(const CampaignPrototype& campaign, int32_t mapIndex, BattleId battleId) const;
  // Whether this victory has just unlocked it.
  bool IsNewChapterUnlocked(const CampaignPrototype& campaign, int32_t mapIndex, BattleId battleId) const;
  // "" after the last one (campaign/CampaignManager.cpp).
  static std::string GetNextChapterMapId(CampaignManager& campaigns, const CampaignPrototype& campaign,
                                         int32_t mapIndex, bool isPreviousMapHeroic);

  // --- used only by tests so far
  void ForearchMapState(const Action<const std::string&, int32_t>& visit) const;
  void ForearchPreviousMapState(const Action<const std::string&, int32_t>& visit) const;
  // `stateDiff` gets the battles that are new or have another count now.
  bool HasMapStateChanged(Table& stateDiff) const;
  bool WasBattleComplete(BattleId battleId) const {
    return MapProgress::Of(_previous.completions, battleId) > 0;
  }
  int32_t GetPreviousNumBattlesCompleted(BattleId battleId) const {
    return MapProgress::Of(_previous.completions, battleId);
  }
  int32_t GetPreviousRatingForBattle(BattleId battleId) const {
    return MapProgress::Of(_previous.ratings, battleId);
  }
  int32_t GetPreviousTotalBattles() const { return _previous.BattlesWon(); }
  int32_t GetNumBattlesCompleteOnNode(const Map& map, NodeId nodeId) const {
    return _current.BattlesWon(map, nodeId);
  }
  int32_t GetPreviousNumBattlesCompleteOnNode(const Map& map, NodeId nodeId) const {
    return _previous.BattlesWon(map, nodeId);
  }
  int32_t GetNumBattlesCompleteOnNode(const Map& map, NodeId nodeId, MapNodeType type) const {
    return _current.BattlesWon(map, nodeId, type);
  }
  int32_t GetPreviousNumBattlesCompleteOnNode(const Map& map, NodeId nodeId, MapNodeType type) const {
    return _previous.BattlesWon(map, nodeId, type);
  }
  int32_t GetTotalNumBattlesCompleteOnNode(const Map& map, NodeId nodeId) const {
    return _current.Wins(map, nodeId);
  }
  int32_t GetPreviousTotalNumBattlesCompleteOnNode(const Map& map, NodeId nodeId) const {
    return _previous.Wins(map, nodeId);
  }
  int32_t GetTotalNumBattlesCompleteOnNodeForBattle(const Map& map, NodeId nodeId, int32_t index) const {
    return _current.Wins(map, nodeId, index);
  }
  int32_t GetPreviousTotalNumBattlesCompleteOnNodeForBattle(const Map& map, NodeId nodeId,
                                                            int32_t index) const {
    return _previous.Wins(map, nodeId, index);
  }
  Table GetBattlesCompleteOnNode(const Map& map, NodeId nodeId) const {
    return MapProgress::OnNode(_current.completions, map, nodeId);
  }
  Table GetPreviousBattlesCompleteOnNode(const Map& map, NodeId nodeId) const {
    return MapProgress::OnNode(_previous.completions, map, nodeId);
  }
  Table GetRatingForBattlesOnNode(const Map& map, NodeId nodeId) const {
    return MapProgress::OnNode(_current.ratings, map, nodeId);
  }
  Table GetPreviousRatingForBattlesOnNode(const Map& map, NodeId nodeId) const {
    return MapProgress::OnNode(_previous.ratings, map, nodeId);
  }
  bool IsNodeComplete(const Map& map, NodeId nodeId) const { return _current.BattlesWon(map, nodeId) > 0; }
  bool WasNodeComplete(const Map& map, NodeId nodeId) const { return _previous.BattlesWon(map, nodeId) > 0; }
  bool IsNodeFullyComplete(const Map& map, NodeId nodeId) const { return _current.IsFullyWon(map, nodeId); }
  bool WasNodeFullyComplete(const Map& map, NodeId nodeId) const { return _previous.IsFullyWon(map, nodeId); }
  bool WasNodeAvailable(const Map& map, NodeId nodeId) const {
    return _previous.IsOpen(map, nodeId, GetTotalBattles());
  }
  int32_t GetBattleRating(const Map& map, NodeId nodeId) const { return _current.FirstRating(map, nodeId); }
  bool IsNodeVisible(const Map& map, NodeId nodeId) const;  // up to one step beyond what is open
  bool IsRewardCollected(const Map& map, NodeId nodeId) const;
  bool WasRewardCollected(const Map& map, NodeId nodeId) const;
  static int32_t GetNumBattlesOnNode(const Map& map, NodeId nodeId);
  bool WasMapComplete(const Map& map) const { return _previous.BattlesWon(map, map.BossNode) > 0; }
  int32_t GetTotalBattlesCompleteOnMap(const Map& map, MapNodeType type) const {
    return _current.BattlesWon(map, type);
  }
  int32_t GetPreviousTotalBattlesCompleteOnMap(const Map& map, MapNodeType type) const {
    return _previous.BattlesWon(map, type);
  }
  int32_t GetNumNodesCompleteOnMap(const Map& map) const { return _current.NodesWon(map); }
  int32_t GetPreviousNumNodesCompleteOnMap(const Map& map) const { return _previous.NodesWon(map); }
  float GetProgressForMap(const Map& map) const { return _current.ShareWon(map); }
  float GetPreviousProgressForMap(const Map& map) const { return _previous.ShareWon(map); }
  static int32_t GetTotalBattlesOnMap(const Map& map, MapNodeType type) {
    return MapProgress::BattlesOfType(map, type);
  }
  static bool IsBattleOnMap(const Map* map, BattleId battleId) { return map && map->HasBattle(battleId); }

 private:
  void AddVisibleNodes(const Map& map, const MapTreeNode& parent, std::vector<std::string>& visible) const;
  std::string FindAvailableNode(const Map& map, const std::string& nodeId,
                                std::set<std::string>& tried) const;

  const ProtoDBManager& _protoDB;
  bool _hasLoaded = false;
  MapProgress _current;
  MapProgress _previous;
  Json::OrderedMap<int64_t> _serverMapStateExpirations;  // when an event's progress is reset, by map
  std::vector<std::string> _currentPveNodeState;  // the last battles of nodes whose reward is collected
  std::vector<std::string> _previousPveNodeState;
};
