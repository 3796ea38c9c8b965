#pragma once

#include "game/data/records/Currency.h"

class BattleInstance;
class CampaignManager;
class CampaignMap;
class CampaignPrototype;
class MapPrototype;
class ProtoDBManager;
class ScriptedBattlePrototype;

// Finds costs, and the places of battles and maps in the campaigns.
namespace Helpers {

bool UseNewPvpCost();
bool IsPrestigeActive();

// A battle belongs to the arena only if its instance says so. An unknown cost gives an empty list.
std::string GetBattleCostId(const ScriptedBattlePrototype& battle, const BattleInstance* instance);
std::string GetRevengeCostId(const ScriptedBattlePrototype& battle);
std::string GetMachesRefreshCostId(const ScriptedBattlePrototype& battle);
std::vector<Currency> GetBattleCost(const ScriptedBattlePrototype& battle, const BattleInstance* instance);
std::vector<Currency> GetPvpRevengeCost(const ScriptedBattlePrototype& battle);
std::vector<Currency> GetMatchesRefreshCost(const ScriptedBattlePrototype& battle);
std::vector<Currency> GetBattleAutoResolveCost(const ScriptedBattlePrototype& battle,
                                               const BattleInstance* instance);

struct PlaceInCampaign {
  std::shared_ptr<const CampaignPrototype> campaign;
  int32_t mapIndex = -1;
  std::string mapID;
};
struct PlaceOnMap {
  std::string nodeId;
  int32_t difficulty = 0;  // the battle's place in the node's list: easy, medium, hard
};

// Null or nothing if not found. Those with a CampaignManager are in campaign/HelpersCampaigns.cpp.
std::shared_ptr<const ScriptedBattlePrototype> GetFirstScriptedBattleProtoFromPvpEventId(
    std::string_view pvpEventId);
std::shared_ptr<const CampaignPrototype> GetCampaignForMapId(CampaignManager& campaigns,
                                                             std::string_view mapProtoId);
const CampaignMap* GetCampaignMapForMapId(CampaignManager& campaigns, std::string_view mapProtoId);
// The first map that contains the battle and is open to the player.
std::optional<PlaceInCampaign> GetCampaignForScriptedBattle(const ProtoDBManager& protoDB,
                                                            CampaignManager& campaigns,
                                                            std::string_view scriptedBattleId);
std::optional<PlaceOnMap> GetNodeAndBattleIdsFromScriptedBattle(const MapPrototype& map,
                                                                std::string_view scriptedBattleId);

}  // namespace Helpers
