#pragma once

#include "engine/base/Math.h"
#include "game/data/records/Prototype.h"

class CharacterPrototype;
class LootTablePrototype;
class ScriptedBattlePrototype;

JSON_ENUM(MapNodeType, PvE, PvP, LiveEvent, SurvivalMode);

// A place on the map with its battles. The player fights the first one; the map's preview shows the last.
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

  // The model on the node, which is the diorama of its first battle's arena. "" if there is none.
  std::string GetDioramaPrefabName(const ProtoDBManager& protoDB, bool pvp) const;

  static void Describe(::Type<MapNode>& type);
};

// What unlocks a node. A node without an entry never opens; one with an empty list is open from the start.
struct MapNodeDependency {
  std::vector<std::string> Dependencies;  // other nodes
  bool AllRequired = false;               // all of them instead of any one
  AtLeast<0> BattlesRequired;
  Id<CharacterPrototype> HeroOwned;
  static void Describe(Type<MapNodeDependency>& type);
};

// The map of one chapter at one difficulty.
class MapPrototype : public Prototype {
 public:
  TextId Name;
  std::string RootNode;
  std::string BossNode;
  AssetId MapBackground;  // a picture for the ground below
  AssetId Land;           // what the nodes stand on
  AtLeast<0> Spacing;
  TextId EndOfMapText;
  Json::OrderedMap<MapNode> Nodes;
  Json::OrderedMap<MapNodeDependency> Dependencies;

  static std::vector<std::string> GetAllBattleIds(const MapPrototype& map);
  bool HasBattle(std::string_view battleId) const;

  static void Describe(Type<MapPrototype>& type);
};

// The nodes of a map as a tree: below each node are those that it unlocks. A node may occur several times.
struct MapTreeNode {
  const MapPrototype* map;  // must live as long as the tree
  std::string nodeId;
  std::vector<std::shared_ptr<const MapTreeNode>> childNodes;

  // Starts at the root of the map. If dependencies form a circle, the link back is left out.
  static std::shared_ptr<const MapTreeNode> CreateFromMap(const MapPrototype& map);
};
