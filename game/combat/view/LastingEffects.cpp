#include "game/combat/view/LastingEffects.h"

#include "game/combat/rules/StatusEffectSnapshot.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/choreography/CameraNodes.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/vfx/VFXManager.h"

namespace {

const Json::Registered<LastingEffects> registered;

constexpr float usualBarHeight = 1.95f;  // of the figure for which the effects are made

}  // namespace

void LastingEffects::Look::Describe(Type<Look>& type) {
  JSON_FIELDS(Look, icons, effect, bone, dazes);
}

void LastingEffects::Describe(Type<LastingEffects>& type) {
  type.Base<Component>();
  JSON_FIELDS(LastingEffects, looks);
}

void LastingEffects::OnCreated() {
  _performer = Owner().Get<TacticalPerformer>();
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) Listen(app->GetEventManager());
}

// The figure outlives its performer, and may come back, so its effects must end here.
void LastingEffects::OnDestroyed() {
  for (const Look& look : looks) {
    if (look.playing) look.playing->EndEffect();
  }
}

void LastingEffects::Listen(EventManager& events) {
  const auto takeEffects = [this](const BattleWords::SetStatusEffectEventData& status) {
    if (status.combatantId == _performer->Config().CombatantID) TakeStatusEffects(status.statusEffects);
  };
  const auto takeShields = [this](const ShownHealthData& shields) {
    if (shields.CombatantID == _performer->Config().CombatantID) TakeShields(shields.Value);
  };
  using Cinematic = ChoreographyNodeCameraAnimation;
  _heard.On(events, BattleWords::CombatStatusSetEvent, {this, takeEffects});
  _heard.On(events, BattleModel::UpdateShieldEvent, {this, takeShields});
  _heard.On(events, Cinematic::CinematicCameraStartedEvent, {this, [this] { _isCinematic = true; }});
  _heard.On(events, Cinematic::CinematicCameraEndedEvent, {this, [this] { _isCinematic = false; }});
}

// Permanent effects, such as a leader's gift, do not count. They would be on every figure all the time.
void LastingEffects::TakeStatusEffects(const std::vector<StatusEffectSnapshot>& effects) {
  for (Look& look : looks) {
    if (look.icons.empty()) continue;
    look.applies = std::ranges::any_of(effects, [&](const StatusEffectSnapshot& effect) {
      return effect.LifecycleTicks > 0 && std::ranges::count(look.icons, effect.Icon) > 0;
    });
  }
}

void LastingEffects::TakeShields(int32_t shields) {
  for (Look& look : looks) {
    if (look.icons.empty()) look.applies = shields > 0;
  }
}

bool LastingEffects::IsDue(const Look& look) const {
  return look.applies && !_isCinematic && _performer->IsVisible() && !_performer->IsDead();
}

void LastingEffects::OnFrame() {
  for (size_t i = 0; i < looks.size(); ++i) {
    Look& look = looks[i];
    if (IsDue(look) && !look.playing && !look.loading) Ask(i);
    if (!IsDue(look) && look.playing) std::exchange(look.playing, nullptr)->EndEffect();
  }
  Sway();
}

// An effect that cannot be loaded never arrives, and is not requested again.
void LastingEffects::Ask(size_t index) {
  looks[index].loading = true;
  const auto arrives = [self = Ref<LastingEffects>(this), index](VFXBase& effect) {
    self ? self->Begin(self->looks[index], effect) : effect.EndEffect();
  };
  App().GetVFXManager().CreateEffect(looks[index].effect, arrives);
}

void LastingEffects::Begin(Look& look, VFXBase& effect) {
  look.loading = false;
  if (!IsDue(look)) return effect.EndEffect();
  look.playing = &effect;
  const Ref<Object> anchor = _performer->Bone(look.bone);
  effect.SetAttactmentPoints(anchor, anchor);
  effect.StartEffect(anchor->Position(), anchor->Position());
  if (!look.bone.empty()) return;
  const float barHeight = Owner().FindChild(TacticalPerformer::HealthBarNode)->LocalPosition().y;
  effect.Owner().SetLocalScale(Vec3(barHeight / usualBarHeight));
}

void LastingEffects::Sway() {
  constexpr float fade = 0.3f;
  const Ref<CharacterAnimationController> animation = Owner().Get<CharacterAnimationController>();
  if (animation->IsTransitioningAnimations()) return;
  const bool isDazed =
      std::ranges::any_of(looks, [](const Look& look) { return look.applies && look.dazes; });
  if (animation->CurrentAction() == (isDazed ? AnimationAction::Idle : AnimationAction::EmoteDazed))
    animation->TriggerAction({isDazed ? AnimationAction::EmoteDazed : AnimationAction::Idle, fade});
}
