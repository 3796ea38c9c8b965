#include "game/campaign/MapNodeLink.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Renderer.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapNodeItem.h"

namespace {

const Json::Registered<MapNodeLink> registered;

constexpr float patternLength = 10;

template <class T>
const T& ByKind(const MapNodeItem& node, const T& pve, const T& pvp, const T& event) {
  if (node.Node().Type == MapNodeType::PvP) return pvp;
  return node.Node().Type == MapNodeType::LiveEvent ? event : pve;
}

std::unique_ptr<Mesh> Strip(Vec3 way, float width, Color32 from, Color32 to) {
  const Vec3 side = Normalize(Cross(way, Vec3(0, 1, 0))) * (width / 2);
  auto mesh = std::make_unique<Mesh>();
  mesh->SetPositions({-side, side, way + side, way - side});
  mesh->SetUvs({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
  mesh->SetColors({from, from, to, to});
  mesh->SetTriangles({0, 1, 2, 2, 3, 0});
  return mesh;
}

}  // namespace

void MapNodeLink::Describe(Type<MapNodeLink>& type) {
  type.Base<Component>();
  JSON_FIELDS(MapNodeLink, pveLinkColor, pvpLinkColor, eventLinkColor, linkHead, linkTail, linkMaterial,
              lockedMaterial, connectSpeed, connectDuration, beamWidth, connectVFXAssetName);
  JSON_FIELDS(MapNodeLink, linkHeadVFXAssetName, linkHeadPvPVFXAssetName, linkHeadEventVFXAssetName,
              linkTailVFXAssetName, linkTailPvPVFXAssetName, linkTailEventVFXAssetName);
}

MapNodeLink::MapNodeLink() = default;
MapNodeLink::~MapNodeLink() = default;

void MapNodeLink::GetAssets(std::set<std::string>& assetsToLoad) const {
  assetsToLoad.insert({connectVFXAssetName, linkHeadVFXAssetName, linkHeadPvPVFXAssetName,
                       linkHeadEventVFXAssetName, linkTailVFXAssetName, linkTailPvPVFXAssetName,
                       linkTailEventVFXAssetName});
}

void MapNodeLink::Setup(MapManager& manager, const Ref<MapNodeItem>& start, const Ref<MapNodeItem>& end) {
  _manager = &manager;
  _linkStart = start;
  _linkEnd = end;
  _way = end->Owner().LocalPosition() - start->Owner().LocalPosition();
  _linkMesh = Strip(_way, beamWidth, ByKind(*start, pveLinkColor, pvpLinkColor, eventLinkColor),
                    ByKind(*end, pveLinkColor, pvpLinkColor, eventLinkColor));
  _block.SetVector("_MainTex_ST", {Length(_way) / patternLength, 1, 0, 0});
  linkHead->SetLocalRotation(LookRotation(_way));
  linkTail->SetLocalRotation(LookRotation(_way));
  MoveHead(1);
}

void MapNodeLink::ConnectLockedMapNodes() {
  _state = MapNodeLinkState::Locked;
}

void MapNodeLink::ConnectMapNodes(bool force) {
  if (_state == MapNodeLinkState::Connected) return;
  _manager->PlayEffect(
      ByKind(*_linkStart, linkHeadVFXAssetName, linkHeadPvPVFXAssetName, linkHeadEventVFXAssetName),
      linkTail);
  if (force) return Arrive();
  _state = MapNodeLinkState::Connecting;
  MoveHead(0);
  _manager->PlayEffect(connectVFXAssetName, linkHead);
}

void MapNodeLink::Arrive() {
  _state = MapNodeLinkState::Connected;
  MoveHead(1);
  _manager->PlayEffect(
      ByKind(*_linkEnd, linkTailVFXAssetName, linkTailPvPVFXAssetName, linkTailEventVFXAssetName), linkHead);
}

void MapNodeLink::MoveHead(float part) {
  _part = part;
  linkHead->SetLocalPosition(_way * part);
}

void MapNodeLink::OnFrame() {
  if (_state == MapNodeLinkState::Hidden) return;
  if (_state == MapNodeLinkState::Connecting) {
    const float part = _part + Clock::FrameTime() * connectSpeed / connectDuration;
    part < 1 ? MoveHead(part) : Arrive();
  }
  if (_state != MapNodeLinkState::Connected) Draw(lockedMaterial, 1);
  if (_state != MapNodeLinkState::Locked) Draw(linkMaterial, _part);
}

void MapNodeLink::Draw(const Ref<Material>& material, float part) {
  _block.SetFloat("_Length", part);
  DrawOnce::Mesh(_linkMesh.get(), Owner().LocalToWorld(), material, Owner().Layer(), nullptr, 0, &_block);
}
