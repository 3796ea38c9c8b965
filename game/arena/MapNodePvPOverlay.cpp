#include "game/arena/MapNodePvPOverlay.h"

#include "engine/content/Resources.h"
#include "engine/objects/Layout.h"
#include "engine/objects/World.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/MapNodeItem.h"
#include "game/cellar/Files.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/render/vfx/VFXManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/floating/FloatersUIController.h"
#include "game/ui/kit/widgets/TimerUI.h"

static const Json::Registered<MapNodePvPOverlay> registered;

void MapNodePvPOverlay::Describe(Type<MapNodePvPOverlay>& type) {
  type.Base<Component>();
  JSON_FIELDS(MapNodePvPOverlay, flag, shield, swords, diorama, timer, nodePvPAttackedVFX,
              nodePvPProtectedVFX, nodePvPHarvestableVFX, nodePvPHarvestCompleteVFX);
}

void MapNodePvPOverlay::OnCreated() {
  if (OstrelApp::Instance())
    _heard.On(App().GetEventManager(), PvPNodeManager::HarvestNodeEventName,
              {this, &MapNodePvPOverlay::OnHarvested});
}

void MapNodePvPOverlay::OnDestroyed() {
  HideCountdown();
}

PvPNodeManager::Node MapNodePvPOverlay::Held() const {
  const MapNodeItem& node = *Owner().Get<MapNodeItem>();
  const auto campaign = App().GetCampaignManager().GetCampaignForMap(node.Map().ProtoID);
  return campaign ? App().GetProfile().PvPNodeManager().FindNode(campaign->ProtoID, node.Map().ProtoID,
                                                                 node.NodeId())
                  : nullptr;
}

PvPNodeState MapNodePvPOverlay::StateNow() const {
  const PvPNodeManager::Node held = Held();
  const PvPNodeManager& nodes = App().GetProfile().PvPNodeManager();
  if (nodes.IsNodeOnCooldown(held)) return PvPNodeState::OnCooldown;
  if (PvPNodeManager::IsNodeHarvestable(held)) return PvPNodeState::Harvestable;
  if (PvPNodeManager::IsNodePaused(held)) return PvPNodeState::Paused;
  if (PvPNodeManager::IsNodeInGracePeriod(held)) return PvPNodeState::GracePeriod;
  return PvPNodeManager::IsNodeBusy(held) ? PvPNodeState::Conquesting : PvPNodeState::Empty;
}

void MapNodePvPOverlay::Refresh() {
  const PvPNodeState state = StateNow();
  if (std::exchange(_state, state) != state) ShowEffect();
  const auto show = [](const Ref<Object>& part, bool shown) {
    if (part) part->SetActive(shown);
  };
  show(flag, state == PvPNodeState::Conquesting);
  show(diorama, state != PvPNodeState::Conquesting);
  show(swords, state == PvPNodeState::Paused);
  show(shield, state == PvPNodeState::GracePeriod);
  HideCountdown();
  if (state == PvPNodeState::OnCooldown) ShowCountdown(Held()->GetCooldownLeft());
  if (state == PvPNodeState::Conquesting)
    _waiting = Start(RefreshIn(static_cast<float>(Held()->GetTimeLeft())));
}

const AssetId& MapNodePvPOverlay::EffectOf(PvPNodeState state) const {
  static const AssetId none;
  return state == PvPNodeState::Paused        ? nodePvPAttackedVFX
         : state == PvPNodeState::GracePeriod ? nodePvPProtectedVFX
         : state == PvPNodeState::Harvestable ? nodePvPHarvestableVFX
                                              : none;
}

void MapNodePvPOverlay::Play(const AssetId& effect, Action<VFXBase&> started) {
  if (effect.empty()) return;
  const auto start = [this, started](VFXBase& arrived) {
    arrived.Owner().SetLayerOfTree(Owner().Layer());
    arrived.SetAttactmentPoints(&Owner(), nullptr);
    arrived.StartEffect(Owner().Position(), Owner().Position());
    started(arrived);
  };
  App().GetVFXManager().CreateEffect(effect, {this, start});
}

// An effect that is loaded too late ends at once.
void MapNodePvPOverlay::ShowEffect() {
  const auto end = [](VFXBase& effect) {
    effect.fadeOutWhenDead = true;
    effect.EndEffect();
  };
  if (const Ref<VFXBase> last = std::exchange(_effect, nullptr)) end(*last);
  Play(EffectOf(_state), {this, [this, end, state = _state](VFXBase& effect) {
                            if (state != _state || _effect) return end(effect);
                            _effect = &effect;
                          }});
}

void MapNodePvPOverlay::ShowCountdown(int64_t seconds) {
  _waiting = Start(RefreshIn(static_cast<float>(seconds)));
  const Ref<FloatersUIController> floaters = World::FindFirst<FloatersUIController>();
  const Ref<Template> layout = Resources::Load<Template>(Files::nodeTimer);
  if (!floaters || !layout || !timer) return;
  _countdown = Object::Copy(layout->Root(), &floaters->Owner());
  _countdown->Get<TimerUI>()->Setup({this, [node = Held()] { return node->GetCooldownLeft(); }});
  _floaterId = floaters->BindFloaterToObject(
      timer, _countdown, static_cast<int32_t>(FloatersUIController::FloaterType::Other), false);
}

void MapNodePvPOverlay::HideCountdown() {
  _waiting.Stop();
  if (!_countdown) return;
  if (const auto floaters = World::FindFirst<FloatersUIController>()) floaters->UnbindFloater(_floaterId);
  Object::Destroy(_countdown);
}

// Waits a second longer, so that the time is over by then.
Routine MapNodePvPOverlay::RefreshIn(float seconds) {
  co_await Seconds(seconds + 1);
  Refresh();
}

void MapNodePvPOverlay::OnHarvested() {
  if (_state != PvPNodeState::Harvestable) return;
  Play(nodePvPHarvestCompleteVFX, {});
  UISoundManager::Play("NodeHarvest");
  Refresh();
}
