#pragma once

#include "game/data/records/MapPrototype.h"

JSON_ENUM(MapNodeState, Available, Locked, Complete, FullyComplete);

// How often each battle has been won and with how many stars, and what that means for nodes and maps. A node
// that is not on the map counts as one without battles.
struct MapProgress {
  using Table = Json::OrderedMap<int32_t>;  // by battle

  Table completions;
  Table ratings;

  static int32_t Of(const Table& table, std::string_view battleId);
  static Table OnNode(const Table& table, const MapPrototype& map, std::string_view nodeId);
  static std::span<const Id<ScriptedBattlePrototype>> BattlesOf(const MapPrototype& map,
                                                                std::string_view nodeId);
  static int32_t BattlesOfType(const MapPrototype& map, MapNodeType type);

  // --- battles won, each counted once
  int32_t BattlesWon() const;
  int32_t BattlesWon(const MapPrototype& map, MapNodeType type) const;
  int32_t BattlesWon(const MapPrototype& map, std::string_view nodeId) const;
  int32_t BattlesWon(const MapPrototype& map, std::string_view nodeId, MapNodeType type) const;

  // --- every win counts
  int32_t Wins(const MapPrototype& map, std::string_view nodeId) const;
  int32_t Wins(const MapPrototype& map, std::string_view nodeId, int32_t battleIndex) const;

  int32_t FirstRating(const MapPrototype& map, std::string_view nodeId) const;
  bool IsFullyWon(const MapPrototype& map, std::string_view nodeId) const;
  int32_t NodesWon(const MapPrototype& map) const;
  float ShareWon(const MapPrototype& map) const;  // of its PvE battles; 0 if it has none

  // Some nodes also require a total number of battles won, on any map.
  bool IsOpen(const MapPrototype& map, std::string_view nodeId, int32_t totalBattles) const;
  MapNodeState StateOf(const MapPrototype& map, std::string_view nodeId, int32_t totalBattles) const;
};
