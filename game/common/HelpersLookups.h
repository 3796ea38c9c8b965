#pragma once

#include "game/data/records/Currency.h"

class BattleInstance;
class CampaignManager;
class CampaignMap;
class CampaignPrototype;
class MapPrototype;
class ProtoDBManager;
class ScriptedBattlePrototype;

// Costs, and where things lie in the campaigns.
namespace Helpers {

bool UseNewPvpCost();
bool IsPrestigeActive();

// Only with an instance that says so is a battle one of the arena. An unknown cost is an empty list.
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

// Each null or nothing when it is not found. Those with a CampaignManager: campaign/HelpersCampaigns.cpp
std::shared_ptr<const ScriptedBattlePrototype> GetFirstScriptedBattleProtoFromPvpEventId(
    std::string_view pvpEventId);
std::shared_ptr<const CampaignPrototype> GetCampaignForMapId(CampaignManager& campaigns,
                                                             std::string_view mapProtoId);
const CampaignMap* GetCampaignMapForMapId(CampaignManager& campaigns, std::string_view mapProtoId);
// The first map that has it and is open to the player.
std::optional<PlaceInCampaign> GetCampaignForScriptedBattle(const ProtoDBManager& protoDB,
                                                            CampaignManager& campaigns,
                                                            std::string_view scriptedBattleId);
std::optional<PlaceOnMap> GetNodeAndBattleIdsFromScriptedBattle(const MapPrototype& map,
                                                                std::string_view scriptedBattleId);

}  // namespace Helpers
