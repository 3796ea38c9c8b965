#pragma once

#include "game/cellar/Event.h"
#include "game/profile/PvPNodeInstance.h"
#include "json/Enum.h"

class BattleInstance;
class Profile;
class SuperteamInstance;

// Whether the player can attack a node of a map, or holds it for a while.
JSON_ENUM(PvPNodeState, Empty, TargetFound, Conquesting, Paused, GracePeriod, Harvestable, OnCooldown);
JSON_ENUM(ArenaState, Locked, Active);

// The nodes of the maps where players fight each other: which ones the player holds, until when, and when the
// player last searched for an opponent there.
class PvPNodeManager final : public Tracked {
 public:
  using Id = const std::string&;
  using Node = std::shared_ptr<PvPNodeInstance>;

  static constexpr EventName<Json::Value> RetreatNodeEventName{"RetreatNode"};  // with the reply
  static constexpr EventName<Json::Value> HarvestNodeEventName{"HarvesttNode"};

  explicit PvPNodeManager(Profile& profile) : _profile(profile) {}
  void Load(const Json::Value& user);
  void Teardown();

  // These return null if there is none.
  Node FindNode(Id campaignId, Id mapId, Id nodeId) const;
  Node FindNode(const SuperteamInstance& superteam) const;  // the one that this team holds
  std::shared_ptr<BattleInstance> GetBattleForMapAndNode(Id mapId, Id nodeId) const;
  int64_t GetLastPvPBattleTime(Id mapId, Id nodeId) const;  // 0 for never

  // --- the state of a node. These return false for null.
  // If the node has an opponent, that also becomes the battle that can be started.
  bool IsNodeTargetFound(Id mapId, Id nodeId) const;
  static bool IsNodeHarvestable(const Node& node);
  static bool IsNodeBusy(const Node& node);
  static bool IsNodeInGracePeriod(const Node& node);
  static bool IsNodePaused(const Node& node);
  bool IsNodeOnCooldown(const Node& node) const;

  void RetreatNode(Id campaignId, Id mapId, Id nodeId);

  ArenaState GetArenaDisplayState() const;

  // --- used only by tests so far
  std::shared_ptr<BattleInstance> GetBattleForNode(const PvPNodeInstance& node) const;
  PvPNodeState DetermineNodeState(Id mapId, Id nodeId, const Node& node) const;
  void HarvestNode(Id campaignId, Id mapId, Id nodeId);
  void ClearNode(Id campaignId, Id mapId, Id nodeId);  // on the device only

 private:
  void Ask(const char* action, Id campaignId, Id mapId, Id nodeId, Action<const Json::Value&> answered);

  Profile& _profile;
  std::vector<Node> _nodes;
  std::map<std::string, int64_t> _lastRefreshTimes;  // by map and node
};
