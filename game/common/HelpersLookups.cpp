#include "game/common/HelpersLookups.h"

#include "game/combat/sim/BattleInstance.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/PvPEventDataPrototype.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/data/tables/CostManager.h"

namespace {

bool IsSet(const std::string& runtimeVariable) {
  return App().GetRuntimeVarsManager().GetVar(runtimeVariable).AsBoolean();
}

// The server says whether each arena has costs of its own, or all have the same.
std::string ArenaCostId(const ScriptedBattlePrototype& battle, const char* kind,
                        const std::string& sameForAll) {
  return Helpers::UseNewPvpCost() ? CostManager::Cost::GetVirtualCostName(battle.Cost, kind) : sameForAll;
}

std::vector<Currency> AmountsOf(std::string_view costId) {
  const std::shared_ptr<const CostManager::Cost> cost = App().GetCostManager().GetCost(costId);
  return cost ? cost->AsList() : std::vector<Currency>();
}

}  // namespace

bool Helpers::UseNewPvpCost() {
  return IsSet("USE_NEW_PVP_COST");
}

bool Helpers::IsPrestigeActive() {
  return IsSet("PRESTIGE_ACTIVE");
}

// --- costs

std::string Helpers::GetBattleCostId(const ScriptedBattlePrototype& battle, const BattleInstance* instance) {
  if (!instance || !instance->IsPVP) return battle.Cost;
  return ArenaCostId(battle, CostManager::CUSTOM_COST_PVP_START_BATTLE_COST_KEY,
                     App().GetGlobalConfig().pvpMatchFightCost);
}

std::string Helpers::GetRevengeCostId(const ScriptedBattlePrototype& battle) {
  return ArenaCostId(battle, CostManager::CUSTOM_COST_PVP_REVENGE_BATTLE_COST_KEY,
                     App().GetGlobalConfig().pvpMatchFightCost);
}

std::string Helpers::GetMachesRefreshCostId(const ScriptedBattlePrototype& battle) {
  return ArenaCostId(battle, CostManager::CUSTOM_COST_PVP_FIND_TARGETS_COST_KEY,
                     App().GetGlobalConfig().pvpMatchListRefreshCost);
}

std::vector<Currency> Helpers::GetBattleCost(const ScriptedBattlePrototype& battle,
                                             const BattleInstance* instance) {
  return AmountsOf(GetBattleCostId(battle, instance));
}

std::vector<Currency> Helpers::GetPvpRevengeCost(const ScriptedBattlePrototype& battle) {
  return AmountsOf(GetRevengeCostId(battle));
}

std::vector<Currency> Helpers::GetMatchesRefreshCost(const ScriptedBattlePrototype& battle) {
  return AmountsOf(GetMachesRefreshCostId(battle));
}

std::vector<Currency> Helpers::GetBattleAutoResolveCost(const ScriptedBattlePrototype& battle,
                                                        const BattleInstance* instance) {
  return instance ? std::vector<Currency>() : AmountsOf(battle.AutoResolveCost);
}

// --- campaigns

std::shared_ptr<const ScriptedBattlePrototype> Helpers::GetFirstScriptedBattleProtoFromPvpEventId(
    std::string_view pvpEventId) {
  const ProtoDBManager& protoDB = App().GetProtoDB();
  const auto event = protoDB.GetPrototype<PvPEventDataPrototype>(pvpEventId);
  const auto campaign = event ? protoDB.GetPrototype<CampaignPrototype>(event->campaignId) : nullptr;
  if (!campaign || campaign->Maps.empty()) return nullptr;
  const auto map = protoDB.GetPrototype<MapPrototype>(campaign->Maps.front().MapSetID);
  if (!map || !map->Nodes.contains("1")) return nullptr;
  const MapNode& node = map->Nodes.at("1");
  return node.Battles.empty() ? nullptr : protoDB.GetPrototype<ScriptedBattlePrototype>(node.Battles.front());
}

// If a node lists a battle more than once, the hardest one counts.
std::optional<Helpers::PlaceOnMap> Helpers::GetNodeAndBattleIdsFromScriptedBattle(
    const MapPrototype& map, std::string_view scriptedBattleId) {
  for (const auto& [nodeId, node] : map.Nodes) {
    for (auto difficulty = static_cast<int32_t>(node.Battles.size()); difficulty-- > 0;) {
      if (node.Battles[difficulty] == scriptedBattleId) return PlaceOnMap{nodeId, difficulty};
    }
  }
  return std::nullopt;
}
