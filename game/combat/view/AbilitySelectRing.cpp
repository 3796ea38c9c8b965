#include "game/combat/view/AbilitySelectRing.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Layout.h"
#include "game/cellar/Files.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/choreography/CameraNodes.h"

static const Json::Registered<AbilitySelectRing> registered;

void AbilitySelectRing::Describe(Type<AbilitySelectRing>& type) {
  type.Base<Component>();
  JSON_FIELDS(AbilitySelectRing, ring, heroMaterial, enemyMaterial, rotateSpeed, fadeTime, pulsePeriod,
              pulseMag);
}

void AbilitySelectRing::Show(EventManager& events, BattleStage& stage) {
  if (const Ref<Object> made = Layout::Show(Files::combatantTargetRing))
    made->Get<AbilitySelectRing>()->Setup(events, stage);
}

void AbilitySelectRing::Setup(EventManager& events, BattleStage& stage) {
  _stage = &stage;
  const auto hide = [this] { SetVisible(false, true); };
  const auto show = [this] {
    TakeNext();
    SetVisible(true, true);
  };
  const auto leave = [this] {
    _heard.End();
    _pendingDelete = true;
    SetVisible(false, false);
  };
  using Cinematic = ChoreographyNodeCameraAnimation;
  _heard.On(events, Cinematic::CinematicCameraStartedEvent, {this, hide});
  _heard.On(events, Cinematic::CinematicCameraEndedEvent, {this, show});
  _heard.On(events, BattleWords::CombatantBeginsTurnEventName, {this, &AbilitySelectRing::Follow});
  _heard.On(events, BattleWords::BattleWillFinishEvent, {this, leave});
}

void AbilitySelectRing::Follow(const BattleWords::Combatant& acting) {
  if (const auto performer = _stage->GetPerformerByIdInCurrentLayout(acting->Id()))
    SwapTo(&performer->Owner(), acting->FactionID());
}

void AbilitySelectRing::SetVisible(bool visible, bool force) {
  _isVisible = visible;
  _fadeProgress = force ? fadeTime : 0;
  if (force) _alpha = visible ? 1 : 0;
}

void AbilitySelectRing::SwapTo(const Ref<Object>& node, int32_t factionID) {
  _next = {node, factionID};
  _isVisible&& _attachTo ? SetVisible(false, false) : TakeNext();
}

void AbilitySelectRing::TakeNext() {
  const std::optional<Bearer> next = std::exchange(_next, std::nullopt);
  if (!next) return;
  _attachTo = next->node;
  if (ring)
    ring->SetSharedMaterials(
        {next->factionID == BattleWords::AttackerFactionID ? heroMaterial : enemyMaterial});
  _alpha = 0;
  SetVisible(true, false);
}

void AbilitySelectRing::Fade() {
  const bool fades = _fadeProgress < fadeTime;
  _fadeProgress += Clock::FrameTime();
  if (_fadeProgress < fadeTime) {
    _alpha = _isVisible ? _fadeProgress / fadeTime : std::min(_alpha, 1 - _fadeProgress / fadeTime);
  } else if (_isVisible) {
    _alpha = fades ? 1 : 1 - pulseMag + std::sin(_fadeProgress * pulsePeriod) * pulseMag;
  } else {
    _alpha = 0;
    if (fades && !_pendingDelete) TakeNext();
  }
}

// Runs late, after the performers have moved. The ring is hidden if its performer is.
void AbilitySelectRing::OnLateFrame() {
  Fade();
  if (_pendingDelete && _alpha == 0) return Object::Destroy(&Owner());
  const Ref<TacticalPerformer> bearer = _attachTo ? _attachTo->Get<TacticalPerformer>() : nullptr;
  if (_attachTo) Owner().SetPosition(_attachTo->Position());
  Owner().RotateAround(Owner().Position(), {0, 1, 0}, Clock::FrameTime() * rotateSpeed * 360);
  if (!ring) return;
  Properties block;
  block.SetColor("_Color", {1, 1, 1, _alpha});
  ring->SetBlock(block);
  ring->SetEnabled(_attachTo && _alpha > 0 && (!bearer || bearer->IsVisible()));
}
