#include "game/profile/MapProgress.h"

int32_t MapProgress::Of(const Table& table, std::string_view battleId) {
  const auto found = table.find(battleId);
  return found == table.end() ? 0 : found->second;
}

MapProgress::Table MapProgress::OnNode(const Table& table, const MapPrototype& map, std::string_view nodeId) {
  Table part;
  for (const std::string& battle : BattlesOf(map, nodeId)) part[battle] = Of(table, battle);
  return part;
}

std::span<const Id<ScriptedBattlePrototype>> MapProgress::BattlesOf(const MapPrototype& map,
                                                                    std::string_view nodeId) {
  const auto node = map.Nodes.find(nodeId);
  if (node == map.Nodes.end()) return {};
  return node->second.Battles;
}

int32_t MapProgress::BattlesOfType(const MapPrototype& map, MapNodeType type) {
  size_t battles = 0;
  for (const auto& [id, node] : map.Nodes) battles += node.Type == type ? node.Battles.size() : 0;
  return static_cast<int32_t>(battles);
}

int32_t MapProgress::BattlesWon() const {
  return static_cast<int32_t>(
      std::ranges::count_if(completions, [](const auto& battle) { return battle.second > 0; }));
}

int32_t MapProgress::BattlesWon(const MapPrototype& map, MapNodeType type) const {
  int32_t won = 0;
  for (const auto& [id, node] : map.Nodes) won += BattlesWon(map, id, type);
  return won;
}

int32_t MapProgress::BattlesWon(const MapPrototype& map, std::string_view nodeId) const {
  return static_cast<int32_t>(std::ranges::count_if(
      BattlesOf(map, nodeId), [this](const std::string& battle) { return Of(completions, battle) > 0; }));
}

int32_t MapProgress::BattlesWon(const MapPrototype& map, std::string_view nodeId, MapNodeType type) const {
  return map.Nodes.contains(nodeId) && map.Nodes.at(nodeId).Type == type ? BattlesWon(map, nodeId) : 0;
}

int32_t MapProgress::Wins(const MapPrototype& map, std::string_view nodeId) const {
  int32_t wins = 0;
  for (const std::string& battle : BattlesOf(map, nodeId)) wins += Of(completions, battle);
  return wins;
}

int32_t MapProgress::Wins(const MapPrototype& map, std::string_view nodeId, int32_t battleIndex) const {
  const auto battles = BattlesOf(map, nodeId);
  return battleIndex >= 0 && battleIndex < std::ssize(battles) ? Of(completions, battles[battleIndex]) : 0;
}

int32_t MapProgress::FirstRating(const MapPrototype& map, std::string_view nodeId) const {
  const auto battles = BattlesOf(map, nodeId);
  return battles.empty() ? 0 : Of(ratings, battles.front());
}

bool MapProgress::IsFullyWon(const MapPrototype& map, std::string_view nodeId) const {
  return BattlesWon(map, nodeId) == std::ssize(BattlesOf(map, nodeId));
}

int32_t MapProgress::NodesWon(const MapPrototype& map) const {
  return static_cast<int32_t>(
      std::ranges::count_if(map.Nodes, [&](const auto& node) { return BattlesWon(map, node.first) > 0; }));
}

float MapProgress::ShareWon(const MapPrototype& map) const {
  const int32_t all = BattlesOfType(map, MapNodeType::PvE);
  return all == 0 ? 0 : static_cast<float>(BattlesWon(map, MapNodeType::PvE)) / static_cast<float>(all);
}

bool MapProgress::IsOpen(const MapPrototype& map, std::string_view nodeId, int32_t totalBattles) const {
  if (!map.Dependencies.contains(nodeId)) return false;
  const MapNodeDependency& rule = map.Dependencies.at(nodeId);
  if (rule.Dependencies.empty()) return true;
  const auto won = std::ranges::count_if(
      rule.Dependencies, [&](const std::string& before) { return BattlesWon(map, before) > 0; });
  return totalBattles >= rule.BattlesRequired &&
         won >= (rule.AllRequired ? std::ssize(rule.Dependencies) : 1);
}

MapNodeState MapProgress::StateOf(const MapPrototype& map, std::string_view nodeId,
                                  int32_t totalBattles) const {
  if (!map.Nodes.contains(nodeId)) return MapNodeState::Locked;
  if (BattlesWon(map, nodeId) > 0) {
    return IsFullyWon(map, nodeId) ? MapNodeState::FullyComplete : MapNodeState::Complete;
  }
  return IsOpen(map, nodeId, totalBattles) ? MapNodeState::Available : MapNodeState::Locked;
}
