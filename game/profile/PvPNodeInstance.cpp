#include "game/profile/PvPNodeInstance.h"

#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/MatchmakingBandPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/PvPBattlePrototype.h"
#include "game/data/records/ScriptedBattlePrototype.h"

void PvPNodeInstance::Load(const Json::Value& record, const ProtoDBManager& protoDB) {
  ConquestStateID = record["ConquestStateId"].Text();
  UserId = record["UserId"].Text();
  CampaignId = record["CampaignId"].Text();
  NodeId = record["NodeId"].Text();
  MapId = record["MapId"].Text();
  PlayerLevel = record["PlayerLevel"].AsInt();
  GraceTimeLeft = record["GraceTimeLeft"].AsLong();
  Paused = record["Paused"].AsBoolean();
  CountdownActive = record["CountdownActive"].AsBoolean();
  Harvesting = record["Harvesting"].AsBoolean();
  Abandoned = record["Abandoned"].AsBoolean();
  TimePassed = record["TimePassed"].AsLong();
  NodeHarvestTime = record["NodeHarvestTime"].AsLong();
  SuperteamId = record["SuperteamId"].AsInt();
  LastUpdated = record["LastUpdated"].AsLong();
  LastModified = record["LastModified"].AsLong();
  MatchmakingBand = record["Band"].Text();
  UpdateCooldownTime(protoDB);
}

void PvPNodeInstance::UpdateCooldownTime(const ProtoDBManager& protoDB) {
  const std::optional<int64_t> cooldown = FindCooldownTime(protoDB);
  if (!cooldown) LoggingManager::LogWarning("The node " + NodeId + " of the map " + MapId + " has no design");
  cooldownTime = cooldown.value_or(0);
}

std::optional<int64_t> PvPNodeInstance::FindCooldownTime(const ProtoDBManager& protoDB) const {
  const auto map = protoDB.GetPrototype<MapPrototype>(MapId);
  if (!map) return std::nullopt;
  const auto node = map->Nodes.find(NodeId);
  if (node == map->Nodes.end() || node->second.Battles.empty()) return std::nullopt;
  const auto battle = protoDB.GetPrototype<ScriptedBattlePrototype>(node->second.Battles.front());
  if (!battle) return std::nullopt;
  if (!battle->PvPBattle.empty()) {
    const auto design = protoDB.GetPrototype<PvPBattlePrototype>(battle->PvPBattle);
    return design ? std::optional<int64_t>(design->CooldownAfterAbandon) : std::nullopt;
  }
  const auto band = protoDB.GetPrototype<MatchmakingBandPrototype>(MatchmakingBand);
  return band ? std::optional<int64_t>(band->CooldownAfterAbandon) : std::nullopt;
}

int64_t PvPNodeInstance::GetTimeLeft() const {
  const int64_t sinceUpdate = Paused ? 0 : ServerTime::Now - LastUpdated;
  return std::max(NodeHarvestTime - TimePassed - sinceUpdate, int64_t{0});
}

int64_t PvPNodeInstance::GetCooldownLeft() const {
  return Abandoned ? std::max(LastModified + cooldownTime - ServerTime::Now, int64_t{0}) : 0;
}
