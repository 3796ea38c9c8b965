#pragma once

#include <set>

#include "engine/objects/Object.h"
#include "game/profile/MapProgress.h"

class ItemRewardIconHub;
class MapManager;
class MapNodePlatform;
class MapNodeStars;
class VFXBase;

// A node on the map, where a battle can be fought. It shows whether it is locked, open or won, its stars, and
// either the shard that drops there or a small model of the arena. Every part is optional.
class MapNodeItem final : public Component {
 public:
  static void Describe(Type<MapNodeItem>& type);

  // EmptyState comes between LockedState and UnlockedState, while the lock breaks.
  enum class State { None, LockedState, UnlockedState, SelectedState, EmptyState };

  // --- set in the template
  Ref<Object> diorama, locked, flag, shield, swords, shard;  // where the parts are placed
  Ref<Object> openMark, wonMark, miniBossMark;               // each is shown while it applies
  AssetId starsAssetName, platformAssetName, lockAssetName, flagAssetName, shieldAssetName, swordsAssetName;
  AssetId nodeIdleVFX, nodeSelectedVFX, nodeLightConeVFX;
  AssetId nodeConnectSendVFX, nodeConnectReceiveVFX, nodeLockBreakVFX, nodeCompleteVFX;
  AssetId nodeStarUnlocked1VFX, nodeStarUnlocked2VFX, nodeStarUnlocked3VFX;
  Color selectedColor, unselectedColor;

  // --- for the map
  void GetMapNodeItemAssets(const MapNode& node, std::set<std::string>& assetsToLoad) const;
  // At first, it looks as the player last saw it.
  void Setup(std::shared_ptr<const MapPrototype> map, const std::string& nodeId, MapManager& manager);
  void RefreshToCurrentState();
  void OnMapNodeSelected() { SwitchToState(State::SelectedState); }
  void OnMapNodeDeselected() { SwitchToState(RestingState()); }
  void ShowStateChangeAnimation();  // shows what has changed since then (MapNodeChoreography.cpp)

  const std::string& NodeId() const { return _nodeId; }
  const MapPrototype& Map() const { return *_map; }
  const MapNode& Node() const { return _map->Nodes.at(_nodeId); }
  // The states at the time of Setup.
  MapNodeState PreviousNodeState() const { return _previousNodeState; }
  MapNodeState CurrentNodeState() const { return _currentNodeState; }

  bool HasFloater() const { return _floaterObject != nullptr; }

  void OnClick();
  void OnDrag(Vec2 movement);
  void OnDragEnd();
  void OnScroll(float amount);
  void OnDestroyed() override;

 private:
  void LoadParts();
  void Show(MapNodeState state, int32_t rating);
  void ShowStars(int32_t count);
  void LoadShard();
  State RestingState() const;
  void SwitchToState(State state);
  void EnterState();
  void LeaveState();
  void ShowAsLocked(bool isLocked);
  void SwitchColor();

  // --- MapNodeChoreography.cpp
  void ShowPvEStateChangeAnimation();
  bool WillBeUnlocked() const;
  void SelectIfLeftHere();
  void Begin(Routine animation, bool canPlay, const char* warning);
  Routine Play(Routine animation);
  Routine FirstBattleComplete(int32_t starsCount);
  Routine BattleComplete(int32_t starsBefore, int32_t starsNow);
  Routine NodeComplete();
  Routine Unlock();
  Routine TellTutorial();
  Routine Outcome();
  Routine LightStars(int32_t from, int32_t to);
  Routine LeadOn();
  void ShowNodeUnlockAnimation();
  void Focus(bool selectNode);

  std::shared_ptr<const MapPrototype> _map;
  std::string _nodeId;
  Ref<MapManager> _manager;
  MapNodeState _previousNodeState = MapNodeState::Locked, _currentNodeState = MapNodeState::Locked;
  MapNodeState _shownNodeState = MapNodeState::Locked;
  State _state = State::None;

  Ref<MapNodePlatform> _nodePlatform;
  Ref<MapNodeStars> _nodeStars;
  Ref<Object> _diorama, _lightCone;
  Ref<VFXBase> _selectionEffect;
  Ref<ItemRewardIconHub> _floaterObject;
  int32_t _floaterID = -1;
  RoutineHandle _choreography;
};
