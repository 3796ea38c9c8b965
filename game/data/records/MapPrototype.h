#pragma once

#include "engine/base/Math.h"
#include "game/data/records/Prototype.h"

class CharacterPrototype;
class LootTablePrototype;
class ScriptedBattlePrototype;

JSON_ENUM(MapNodeType, PvE, PvP, LiveEvent, SurvivalMode);

// A place on the map with its battles: the first is fought, the last is shown before.
struct MapNode {
  MapNodeType Type = MapNodeType::PvE;
  Vec2 Position{0, 0};
  std::vector<Id<ScriptedBattlePrototype>> Battles;
  bool Hidden = false;
  bool MiniBoss = false;
  TextId Name;
  TextId Description;
  AtLeast<0> XP;
  Id<LootTablePrototype> CaptureLootTable;
  Id<LootTablePrototype> RestorationLootTable;
  Id<LootTablePrototype> MissionLootTable;

  // What stands on the node: the diorama of the arena of its first battle. "" if there is none.
  std::string GetDioramaPrefabName(const ProtoDBManager& protoDB, bool pvp) const;

  static void Describe(::Type<MapNode>& type);
};

// What opens a node. Without an entry it never opens; with an empty list it is open from the start.
struct MapNodeDependency {
  std::vector<std::string> Dependencies;  // other nodes
  bool AllRequired = false;               // rather than any one of them
  AtLeast<0> BattlesRequired;
  Id<CharacterPrototype> HeroOwned;
  static void Describe(Type<MapNodeDependency>& type);
};

// The board of one chapter in one difficulty.
class MapPrototype : public Prototype {
 public:
  TextId Name;
  std::string RootNode;
  std::string BossNode;
  AssetId MapBackground;  // a picture of what lies beneath
  AssetId Land;           // on which the nodes stand
  AtLeast<0> Spacing;
  TextId EndOfMapText;
  Json::OrderedMap<MapNode> Nodes;
  Json::OrderedMap<MapNodeDependency> Dependencies;

  static std::vector<std::string> GetAllBattleIds(const MapPrototype& map);
  bool HasBattle(std::string_view battleId) const;

  static void Describe(Type<MapPrototype>& type);
};

// The nodes of a map by what they open. One that several others open hangs below each of them.
struct MapTreeNode {
  const MapPrototype* map;  // whoever keeps the tree keeps the map as well
  std::string nodeId;
  std::vector<std::shared_ptr<const MapTreeNode>> childNodes;

  // From the root of the map. Where dependencies run in a circle, the way back is left out.
  static std::shared_ptr<const MapTreeNode> CreateFromMap(const MapPrototype& map);
};
