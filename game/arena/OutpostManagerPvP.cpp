// Nodes of a map that are held by other players' teams: how to find an opponent, and how to attack.
#include "game/arena/PvPMatchManager.h"
#include "game/arena/PvPNodeManager.h"
#include "game/battle/OutpostManager.h"
#include "game/cellar/EventManager.h"
#include "game/cellar/ServerTime.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/HelpersLookups.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/profile/Profile.h"

namespace {

constexpr const char* searchCostId = "pvp_find_targets";

// The first battle on the node that this battle belongs to; null if the game's data have none.
std::shared_ptr<const ScriptedBattlePrototype> DesignOfNode(const ProtoDBManager& protoDB,
                                                            const BattleInstance& battle) {
  const auto map = protoDB.GetPrototype<MapPrototype>(battle.MapID);
  if (!map || !map->Nodes.contains(battle.NodeID)) return nullptr;
  const MapNode& node = map->Nodes.at(battle.NodeID);
  return node.Battles.empty() ? nullptr : protoDB.GetPrototype<ScriptedBattlePrototype>(node.Battles.front());
}

}  // namespace

std::string OutpostManager::TournamentId() const {
  return _profile.PvPMatchManager().CurrentEventId();
}

bool OutpostManager::PvPLastSearchValid() const {
  return !_battleInstances.empty() &&
         ServerTime::Now < _pvpLastSearchTime + _profile.Services().config.findTargetsRefreshCooldown;
}

// A search is free if the last one was long enough ago. A forced search costs something.
bool OutpostManager::FindPvPTarget(Id campaignId, Id mapId, Id nodeId, bool force) {
  if (!force && PvPLastSearchValid())
    return Refuse("tf_invalid_search_time_title", "tf_invalid_search_time_body");
  if (force && !CheckFunds(_profile.GetCost(searchCostId).value_or(std::vector<Currency>()))) return false;
  if (const PvPNodeManager::Node held = _profile.PvPNodeManager().FindNode(campaignId, mapId, nodeId))
    held->CountdownActive = false;

  const Profile::OnReply found(this, [this](const Json::Value& result) {
    CurrentBattleInstance = GetBattleInstanceById(result["ID"].Text());
    Events().QueueEvent(PVPTargetsFoundEventName, result["ID"].Text());
  });
  const Json::Value body = Json::Value::Object(
      {{"force", force}, {"campaignId", campaignId}, {"nodeId", nodeId}, {"mapId", mapId}});
  _profile.SendProfileTransaction(ServerBattleController, "FindTarget", body, found, WhenRefused::Say(),
                                  true);
  return true;
}

bool OutpostManager::StartPvPBattle(Id battleId, int32_t superteamIndex) {
  const Battle battle = GetBattleInstanceById(battleId);
  if (!battle) return Refuse("tf_unable_to_find_battle_title", "tf_unable_to_find_battle_body");
  const auto design = DesignOfNode(_profile.Services().design.protoDB, *battle);
  if (!design) return Refuse("tf_unable_to_get_map_node_title", "tf_unable_to_get_map_node_body");
  if (!CheckFunds(Helpers::GetBattleCost(*design, battle.get())) || !CheckTeam(superteamIndex) ||
      !CheckEntry(design->ProtoID, superteamIndex)) {
    return false;
  }
  CurrentBattleInstance = battle;
  SendStart("StartPvPBattle",
            Json::Value::Object({{"battleInstanceID", battleId}, {"superteamIndex", superteamIndex}}));
  AttackSuperTeamID = superteamIndex;
  return true;
}

// Attacks the player who has beaten the team on this node. The same team fights again.
bool OutpostManager::RevengePvP(Id campaignId, Id mapId, Id nodeId) {
  if (!CheckFunds(_profile.GetCost(searchCostId).value_or(std::vector<Currency>()))) return false;
  const PvPNodeManager::Node held = _profile.PvPNodeManager().FindNode(campaignId, mapId, nodeId);
  if (!held || !held->Paused) return Refuse("tf_bad_revenge_title", "tf_bad_revenge_body");
  SendStart("Revenge", Json::Value::Object({{"force", true},
                                            {"campaignId", campaignId},
                                            {"nodeId", nodeId},
                                            {"mapId", mapId},
                                            {"superteamIndex", held->SuperteamId}}));
  return true;
}
