#include "game/data/records/MapPrototype.h"

#include "game/data/records/ArenaPrototype.h"

static const Json::Registered<MapPrototype> registered;

void MapNode::Describe(::Type<MapNode>& type) {
  JSON_FIELDS(MapNode, Type, Position, Battles, Hidden, MiniBoss, Name, Description, XP, CaptureLootTable,
              RestorationLootTable, MissionLootTable);
}

void MapNodeDependency::Describe(Type<MapNodeDependency>& type) {
  JSON_FIELDS(MapNodeDependency, Dependencies, AllRequired, BattlesRequired, HeroOwned);
}

void MapPrototype::Describe(Type<MapPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(MapPrototype, Name, RootNode, BossNode, Land, Spacing, EndOfMapText, Nodes, Dependencies);
  type.Field("BackgroundAsset", &MapPrototype::MapBackground);
}

std::string MapNode::GetDioramaPrefabName(const ProtoDBManager& protoDB, bool pvp) const {
  if (Battles.empty()) return "";
  const auto arena = ArenaPrototype::OfBattle(protoDB, Battles.front());
  if (!arena) return "";
  return pvp ? arena->DioramaPvPPrefab : arena->DioramaPrefab;
}

std::vector<std::string> MapPrototype::GetAllBattleIds(const MapPrototype& map) {
  std::vector<std::string> ids;
  for (const auto& [id, node] : map.Nodes) ids.insert(ids.end(), node.Battles.begin(), node.Battles.end());
  return ids;
}

bool MapPrototype::HasBattle(std::string_view battleId) const {
  return std::ranges::any_of(Nodes, [battleId](const auto& entry) {
    return std::ranges::find(entry.second.Battles, battleId) != entry.second.Battles.end();
  });
}

namespace {

class TreeBuilder {
 public:
  explicit TreeBuilder(const MapPrototype& map) : _map(map) {}

  std::shared_ptr<const MapTreeNode> Build(const std::string& nodeId) {
    const auto node = std::make_shared<MapTreeNode>(MapTreeNode{&_map, nodeId, {}});
    _known[nodeId] = nullptr;  // while this node is being built, links back to it are left out
    for (const auto& [dependentId, dependency] : _map.Dependencies) {
      if (std::ranges::find(dependency.Dependencies, nodeId) == dependency.Dependencies.end()) continue;
      const auto known = _known.find(dependentId);
      const auto child = known == _known.end() ? Build(dependentId) : known->second;
      if (child) node->childNodes.push_back(child);
    }
    return _known[nodeId] = node;
  }

 private:
  const MapPrototype& _map;
  std::map<std::string, std::shared_ptr<const MapTreeNode>> _known;
};

}  // namespace

std::shared_ptr<const MapTreeNode> MapTreeNode::CreateFromMap(const MapPrototype& map) {
  return TreeBuilder(map).Build(map.RootNode);
}
