#include "game/campaign/MapNodeItem.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Touch.h"
#include "game/arena/MapNodePvPOverlay.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapNodePlatform.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ShardPrototype.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/MapStateManager.h"
#include "game/render/vfx/VFXBase.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/floating/FloatersUIController.h"
#include "game/ui/kit/icons/HelpersIcons.h"

namespace {

const Json::Registered<MapNodeItem> registered;

constexpr float baseScale = 3;
constexpr float shardScale = 0.75f;

// In the order of MapNodeItem::State.
constexpr struct {
  MapNodeAnimation enter = MapNodeAnimation::None, idle = MapNodeAnimation::None,
                   leave = MapNodeAnimation::None;
} animations[] = {
    {},
    {.enter = MapNodeAnimation::IdleLocked, .leave = MapNodeAnimation::Unlock},
    {.idle = MapNodeAnimation::IdleUnlocked},
    {MapNodeAnimation::Selected, MapNodeAnimation::IdleSelected, MapNodeAnimation::Deselected},
    {},
};

void SetShown(const Ref<Object>& part, bool shown) {
  if (part) part->SetActive(shown);
}

std::shared_ptr<const ShardPrototype> ShardOf(const MapNode& node) {
  if (node.Battles.empty()) return nullptr;
  const std::string id =
      App().GetProgressionDataManager().BattleShardData().GetShardForBattle(node.Battles.front());
  return id.empty() ? nullptr : App().GetProtoDB().GetPrototype<ShardPrototype>(id);
}

// "" if the node shows a shard instead.
std::string DioramaOf(const MapNode& node) {
  if (ShardOf(node)) return "";
  return node.GetDioramaPrefabName(App().GetProtoDB(), node.Type == MapNodeType::PvP);
}

}  // namespace

void MapNodeItem::Describe(Type<MapNodeItem>& type) {
  type.Base<Component>();
  JSON_FIELDS(MapNodeItem, diorama, locked, flag, shield, swords, shard, openMark, wonMark, miniBossMark,
              selectedColor, unselectedColor);
  JSON_FIELDS(MapNodeItem, starsAssetName, platformAssetName, lockAssetName, flagAssetName, shieldAssetName,
              swordsAssetName);
  JSON_FIELDS(MapNodeItem, nodeIdleVFX, nodeSelectedVFX, nodeLightConeVFX, nodeConnectSendVFX,
              nodeConnectReceiveVFX, nodeLockBreakVFX, nodeCompleteVFX, nodeStarUnlocked1VFX,
              nodeStarUnlocked2VFX, nodeStarUnlocked3VFX);
  type.Operation("OnClick", &MapNodeItem::OnClick);
  type.Operation("OnDrag", &MapNodeItem::OnDrag);
  type.Operation("OnDragEnd", &MapNodeItem::OnDragEnd);
  type.Operation("OnScroll", &MapNodeItem::OnScroll);
}

// --- creating and removing it

void MapNodeItem::GetMapNodeItemAssets(const MapNode& node, std::set<std::string>& assetsToLoad) const {
  assetsToLoad.insert({starsAssetName, platformAssetName, lockAssetName, flagAssetName, shieldAssetName,
                       swordsAssetName, DioramaOf(node)});
  assetsToLoad.insert({nodeIdleVFX, nodeSelectedVFX, nodeLightConeVFX, nodeConnectSendVFX,
                       nodeConnectReceiveVFX, nodeLockBreakVFX, nodeCompleteVFX, nodeStarUnlocked1VFX,
                       nodeStarUnlocked2VFX, nodeStarUnlocked3VFX});
}

void MapNodeItem::Setup(std::shared_ptr<const MapPrototype> map, const std::string& nodeId,
                        MapManager& manager) {
  _map = std::move(map);
  _nodeId = nodeId;
  _manager = &manager;
  const MapStateManager& progress = manager.Progress();
  _previousNodeState = progress.GetPreviousNodeState(*_map, nodeId);
  _currentNodeState = progress.GetNodeState(*_map, nodeId);

  Owner().SetActive(true);
  Owner().SetLocalPosition(MapManager::GetNodePositionOnMap(Node().Position));
  Owner().SetLocalScale(Vec3(baseScale));
  Owner().SetRotation(LookRotation(manager.MapCamera->Owner().Forward() * Vec3(-1, 0, -1)));
  LoadParts();
  Show(_previousNodeState, progress.GetPreviousRatingForFirstBattleOnNode(*_map, nodeId));
}

void MapNodeItem::LoadParts() {
  if (const Ref<Object> platform = _manager->CreatePart(platformAssetName, &Owner())) {
    _nodePlatform = platform->Get<MapNodePlatform>();
    _manager->PlayEffect(nodeIdleVFX, platform);
    if (const Ref<VFXBase> cone = _manager->PlayEffect(nodeLightConeVFX, platform))
      _lightCone = &cone->Owner();
  }
  if (const Ref<Object> stars = _manager->CreatePart(starsAssetName, &Owner()))
    _nodeStars = stars->Get<MapNodeStars>();
  _manager->CreatePart(lockAssetName, locked);
  _manager->CreatePart(flagAssetName, flag);
  _manager->CreatePart(shieldAssetName, shield);
  _manager->CreatePart(swordsAssetName, swords);
  _diorama = _manager->CreatePart(DioramaOf(Node()), diorama);
  SetShown(miniBossMark, Node().MiniBoss);
  LoadShard();
}

// If there is no shard above the lock, the lock moves to the middle of the platform.
void MapNodeItem::LoadShard() {
  const auto dropped = ShardOf(Node());
  const Ref<FloatersUIController> floaters = _manager->FloatersUI();
  if (!dropped || !floaters || !shard) {
    if (locked) locked->SetLocalPosition(Vec3(0));
    return;
  }
  _floaterObject = Helpers::CreateShardItemUIElement(App(), floaters, *dropped, 0,
                                                     Helpers::ElementFragmentSize::_95, false);
  // Touches must go through the icon to the node.
  Object& icon = _floaterObject->Owner();
  for (const Ref<BoxCollider>& collider : icon.GetAllInTree<BoxCollider>(true))
    Object::Destroy(Ref<Component>(collider));
  _floaterID = floaters->BindFloaterToObject(
      shard, &icon, static_cast<int32_t>(FloatersUIController::FloaterType::Other), false);
  icon.SetLocalScale(Vec3(shardScale));
}

void MapNodeItem::OnDestroyed() {
  if (!_floaterObject) return;
  if (_manager && _manager->FloatersUI()) _manager->FloatersUI()->UnbindFloater(_floaterID);
  Object::Destroy(&_floaterObject->Owner());
}

// --- what it shows

void MapNodeItem::RefreshToCurrentState() {
  const MapStateManager& progress = _manager->Progress();
  Show(progress.GetNodeState(*_map, _nodeId), progress.GetRatingForFirstBattleOnNode(*_map, _nodeId));
}

void MapNodeItem::Show(MapNodeState state, int32_t rating) {
  _shownNodeState = state;
  const bool isLocked = state == MapNodeState::Locked;
  ShowStars(rating);
  SetShown(openMark, state == MapNodeState::Available);
  SetShown(wonMark, state == MapNodeState::Complete || state == MapNodeState::FullyComplete);
  SetShown(_diorama, !isLocked);
  if (_floaterObject) _floaterObject->SetEnableState(!isLocked);

  const bool staysSelected = _state == State::SelectedState && !isLocked;
  if (staysSelected || _state == RestingState()) return;
  if (_nodePlatform) _nodePlatform->StopAnimation();
  SwitchToState(RestingState());
}

void MapNodeItem::ShowStars(int32_t count) {
  if (!_nodeStars) return;
  for (int32_t i = 0; i < std::ssize(_nodeStars->stars); ++i) SetShown(_nodeStars->stars[i], i < count);
}

MapNodeItem::State MapNodeItem::RestingState() const {
  return _shownNodeState == MapNodeState::Locked ? State::LockedState : State::UnlockedState;
}

void MapNodeItem::SwitchToState(State state) {
  if (state == _state) return;
  LeaveState();
  _state = state;
  EnterState();
  SwitchColor();
}

void MapNodeItem::EnterState() {
  if (_state == State::LockedState || _state == State::UnlockedState)
    ShowAsLocked(_state == State::LockedState);
  const Ref<MapNodePvPOverlay> conquest = Owner().Get<MapNodePvPOverlay>();
  if (_state == State::UnlockedState && conquest) conquest->Refresh();
  if (_state == State::SelectedState) {
    _selectionEffect = _manager->PlayEffect(nodeSelectedVFX, &Owner());
    UISoundManager::Play("NodeSelect");
  }
  SetShown(_lightCone, _state == State::SelectedState && !HasFloater());
  if (!_nodePlatform) return;
  _nodePlatform->PlayAnimation(animations[static_cast<size_t>(_state)].enter);
  _nodePlatform->PlayQueuedAnimation(animations[static_cast<size_t>(_state)].idle);
}

void MapNodeItem::LeaveState() {
  if (_state == State::SelectedState) {
    if (_selectionEffect) _selectionEffect->EndEffect();
    UISoundManager::Play("NodeUnselect");
  }
  if (_nodePlatform) _nodePlatform->PlayAnimation(animations[static_cast<size_t>(_state)].leave);
}

void MapNodeItem::ShowAsLocked(bool isLocked) {
  if (const Ref<BoxCollider> collider = Owner().Get<BoxCollider>()) collider->SetEnabled(!isLocked);
  SetShown(locked, isLocked);
  if (_nodeStars) SetShown(_nodeStars->starBase, !isLocked);
  if (!isLocked) return;
  for (const Ref<Object>& part : {flag, swords, shield}) SetShown(part, false);
}

void MapNodeItem::SwitchColor() {
  Properties tint;
  tint.SetColor("_Color", _state == State::SelectedState ? selectedColor : unselectedColor);
  for (const Ref<Object>& part : {_diorama, _nodePlatform ? Ref<Object>(&_nodePlatform->Owner()) : nullptr}) {
    if (!part) continue;
    // Effects keep their own colors.
    part->VisitTree([&](Object& object) {
      if (object.Get<VFXBase>()) return false;
      if (const Ref<MeshRenderer> renderer = object.Get<MeshRenderer>()) renderer->SetBlock(tint);
      return true;
    });
  }
}

// --- touches

void MapNodeItem::OnClick() {
  if (_manager && _manager->IsInputEnabled()) _manager->SelectNode(this);
}

void MapNodeItem::OnDrag(Vec2) {
  if (_manager) _manager->Drag(Touch::Now().position);
}

void MapNodeItem::OnDragEnd() {
  if (_manager) _manager->EndDrag(Touch::Now().position);
}

void MapNodeItem::OnScroll(float amount) {
  if (_manager) _manager->ScrollMap(_manager->scrollFactors * amount);
}
