// How a node shows what a battle has changed: its stars light up, its links grow, and the locks of the next
// nodes break. Several nodes can play at the same time. The last one to set the map's input and view decides.

#include "game/campaign/MapManager.h"
#include "game/campaign/MapNodeItem.h"
#include "game/campaign/MapNodeLink.h"
#include "game/campaign/MapNodePlatform.h"
#include "game/cellar/EventManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/profile/MapStateManager.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UISoundManager.h"

namespace {

constexpr float breath = 0.2f;
constexpr float starBeat = 0.25f;

// Blocks touches on the map for as long as it exists, however an animation ends.
class InputPause {
 public:
  explicit InputPause(const Ref<MapManager>& map) : _map(map) { _map->SetInputEnabled(false); }
  InputPause(const InputPause&) = delete;
  ~InputPause() {
    if (_map) _map->SetInputEnabled(_map->Enabled());
  }

 private:
  Ref<MapManager> _map;
};

void Shake(Vec3 strength) {
  App().GetEventManager().QueueEvent(CombatCamera::CameraShakeEvent, strength);
}

}  // namespace

// --- choosing the animation

void MapNodeItem::ShowStateChangeAnimation() {
  Node().Type == MapNodeType::PvP ? SelectIfLeftHere() : ShowPvEStateChangeAnimation();
}

void MapNodeItem::ShowPvEStateChangeAnimation() {
  using enum MapNodeState;
  const MapStateManager& progress = _manager->Progress();
  const MapNodeState before = progress.GetPreviousNodeState(*_map, _nodeId);
  const MapNodeState now = progress.GetNodeState(*_map, _nodeId);
  const int32_t starsBefore = progress.GetPreviousRatingForFirstBattleOnNode(*_map, _nodeId);
  const int32_t starsNow = progress.GetRatingForFirstBattleOnNode(*_map, _nodeId);

  if (before == now && starsBefore != starsNow) {
    Begin(BattleComplete(starsBefore, starsNow), _nodeStars != nullptr,
          "Attempt to play battle complete animation when app, manager, nodeStars or choreography isn't "
          "loaded");
  } else if (before == Locked && now == Available) {
    if (WillBeUnlocked()) return;
    RefreshToCurrentState();
    Start(TellTutorial());
  } else if (before == Complete && now == FullyComplete) {
    Begin(NodeComplete(), true, "");
  } else if (before == Available && (now == Complete || now == FullyComplete)) {
    Begin(FirstBattleComplete(starsNow), _nodePlatform != nullptr,
          "Attempt to play first battle complete animation when app, manager, nodePlatform or choreography "
          "isn't loaded");
  } else {
    RefreshToCurrentState();
    SelectIfLeftHere();
  }
}

// True if a node that has just been won opens this one. Some nodes open by the number of all victories
// instead.
bool MapNodeItem::WillBeUnlocked() const {
  return std::ranges::any_of(_map->Dependencies.at(_nodeId).Dependencies, [this](const std::string& id) {
    const Ref<MapNodeItem> opener = _manager->FindMapNode(id);
    return opener && id != _map->BossNode && opener->_previousNodeState == MapNodeState::Available &&
           opener->_currentNodeState != MapNodeState::Available;
  });
}

void MapNodeItem::SelectIfLeftHere() {
  if (App().GetOptionsManager().GetStringSlow(MapManager::PreviousNodeKey, "") == _nodeId)
    _manager->SelectNode(this);
}

void MapNodeItem::ShowNodeUnlockAnimation() {
  Begin(Unlock(), _nodePlatform != nullptr,
        "Attempt to play unlock animation when app, manager, nodePlatform or choreography isn't loaded");
}

// If a part that the animation needs is missing, this only shows the result.
void MapNodeItem::Begin(Routine animation, bool canPlay, const char* warning) {
  _choreography.Stop();
  if (!canPlay) LoggingManager::LogWarning(warning);
  _choreography = Start(Play(canPlay ? std::move(animation) : Outcome()));
}

Routine MapNodeItem::Play(Routine animation) {
  const InputPause pause(_manager);
  co_await animation;
}

// --- the animations

Routine MapNodeItem::FirstBattleComplete(int32_t starsCount) {
  co_await Seconds(breath);
  Focus(false);
  co_await LightStars(0, starsCount);
  RefreshToCurrentState();
  _manager->PlayEffect(nodeConnectSendVFX, &_nodePlatform->Owner());
  _manager->PlayEffect(_manager->mapScreenGlitchVFX, _manager->Ground());
  Shake({0, 0.5f, 0});
  co_await LeadOn();
}

Routine MapNodeItem::BattleComplete(int32_t starsBefore, int32_t starsNow) {
  UISoundManager::Play("Star_1");
  co_await Seconds(breath);
  Focus(false);
  co_await LightStars(starsBefore, starsNow);
  co_await Seconds(breath);
  RefreshToCurrentState();
  co_await LeadOn();
}

Routine MapNodeItem::NodeComplete() {
  co_await Seconds(breath);
  if (_nodeStars) UISoundManager::Play("Star_3");
  Focus(false);
  _manager->PlayEffect(nodeCompleteVFX, &Owner());
  co_await Seconds(2.5f);
  Shake({0.1f, 0.75f, 0.1f});
  co_await Seconds(0.5f);
  RefreshToCurrentState();
  Focus(true);
}

Routine MapNodeItem::Unlock() {
  UISoundManager::Play("NodeUnlock");
  SwitchToState(State::EmptyState);
  _manager->PlayEffect(nodeConnectReceiveVFX, &_nodePlatform->Owner());
  co_await Seconds(0.7f);
  _manager->PlayEffect(nodeLockBreakVFX, &_nodePlatform->Owner());
  if (locked) locked->SendDown("PlayForward");  // for locks that have an animation for this
  co_await Seconds(0.7f);
  SwitchToState(State::UnlockedState);
  co_await Seconds(breath);
  RefreshToCurrentState();
  Focus(true);
  Start(TellTutorial());
}

Routine MapNodeItem::TellTutorial() {
  co_await Seconds(0.4f);  // until the map has moved here
  App().GetFTUEManager().TriggerEvent(
      "NodeActivated",
      FTUENodeActivationParam{_manager, _nodeId, _map->ProtoID, _manager->CurrentCampaign()->ProtoID});
}

Routine MapNodeItem::Outcome() {
  RefreshToCurrentState();
  if (_shownNodeState == MapNodeState::Available) {
    Focus(true);
  } else {
    co_await LeadOn();
  }
}

// --- their steps

Routine MapNodeItem::LightStars(int32_t from, int32_t to) {
  if (!_nodeStars) co_return;
  const std::array effects = {nodeStarUnlocked1VFX, nodeStarUnlocked2VFX, nodeStarUnlocked3VFX};
  const auto last = std::min<ptrdiff_t>({to, std::ssize(effects), std::ssize(_nodeStars->starCenters)});
  for (int32_t star = std::max(from, 0); star < last; ++star) {
    _manager->PlayEffect(effects[star], _nodeStars->starCenters[star]);
    UISoundManager::Play("Star_1");
    ShowStars(star + 1);
    co_await Seconds(starBeat);
  }
}

// Moves on to the nodes that this one opens. At a dead end, and after the last node, the player stays here.
Routine MapNodeItem::LeadOn() {
  std::vector<Ref<MapNodeLink>> links = _manager->GetLinksFromNode(*this);
  std::ranges::stable_partition(links, [this](const Ref<MapNodeLink>& link) {  // the main road comes last
    return MapStateManager::IsDeadEnd(*_map, link->LinkEnd()->NodeId());
  });
  if (links.empty() || _nodeId == _map->BossNode) {
    Focus(true);
    co_return;
  }
  for (const Ref<MapNodeLink>& link : links) {
    if (link->LinkEnd()->_currentNodeState != MapNodeState::Locked) link->ConnectMapNodes(false);
  }
  for (const Ref<MapNodeLink>& link : links) {
    while (link->LinkState() == MapNodeLinkState::Connecting) co_await NextFrame();
  }
  for (const Ref<MapNodeLink>& link : links) {
    MapNodeItem& next = *link->LinkEnd();
    if (next._currentNodeState == MapNodeState::Locked) continue;  // it needs more than this node
    next._state == State::LockedState ? next.ShowNodeUnlockAnimation() : _manager->SelectNode(&next);
  }
}

void MapNodeItem::Focus(bool selectNode) {
  _manager->CenterMapOnNode(_nodeId, selectNode, DifficultyLevel::Easy, false);
}
