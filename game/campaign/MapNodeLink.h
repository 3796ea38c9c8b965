#pragma once

#include <set>

#include "engine/drawing/Properties.h"
#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"
#include "json/Enum.h"

class MapManager;
class MapNodeItem;
class Material;
class Mesh;

JSON_ENUM(MapNodeLinkState, Hidden, Locked, Connecting, Connected);

// The path from a node to one that it opens: a strip on the ground. When it opens, a light runs along it.
class MapNodeLink final : public Component {
 public:
  static void Describe(Type<MapNodeLink>& type);
  MapNodeLink();
  ~MapNodeLink() override;

  // --- set in the template. Colors and effects depend on the kind of node at that end.
  Color pveLinkColor, pvpLinkColor, eventLinkColor;
  Ref<Object> linkHead, linkTail;  // the end that moves, and the one that stays
  Ref<Material> linkMaterial, lockedMaterial;
  float connectSpeed = 1, connectDuration = 1, beamWidth = 1;
  AssetId connectVFXAssetName;
  AssetId linkHeadVFXAssetName, linkHeadPvPVFXAssetName, linkHeadEventVFXAssetName;
  AssetId linkTailVFXAssetName, linkTailPvPVFXAssetName, linkTailEventVFXAssetName;

  void GetAssets(std::set<std::string>& assetsToLoad) const;
  void Setup(MapManager& manager, const Ref<MapNodeItem>& start, const Ref<MapNodeItem>& end);
  void ConnectLockedMapNodes();
  void ConnectMapNodes(bool force);  // if forced, at once; otherwise, the link grows

  Ref<MapNodeItem> LinkStart() const { return _linkStart; }
  Ref<MapNodeItem> LinkEnd() const { return _linkEnd; }
  MapNodeLinkState LinkState() const { return _state; }

  void OnFrame() override;

 private:
  void Arrive();
  void MoveHead(float part);
  void Draw(const Ref<Material>& material, float part);

  Ref<MapManager> _manager;
  Ref<MapNodeItem> _linkStart, _linkEnd;
  std::unique_ptr<Mesh> _linkMesh;
  Properties _block;
  Vec3 _way = Vec3(0);
  float _part = 0;  // how far the light has come; 1 is all the way
  MapNodeLinkState _state = MapNodeLinkState::Hidden;
};
