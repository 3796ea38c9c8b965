#include "game/combat/view/CharacterAnimationController.h"

#include "engine/base/Clock.h"

namespace {

const Json::Registered<CharacterAnimationController> registered;

int32_t StateOf(AnimationAction action) {
  if (action == AnimationAction::None) return 0;
  return Animator::Hash(std::string(Animator::Layer) + std::string(Json::NameOf(action)));
}

}  // namespace

void CharacterAnimationController::Describe(Type<CharacterAnimationController>& type) {
  type.Base<Component>();
  JSON_FIELDS(CharacterAnimationController, anim);
}

void CharacterAnimationController::Load() {
  if (_isLoaded) return;
  if (!anim) anim = Owner().GetInTree<Animator>();
  if (!anim) return;
  _isLoaded = true;
  anim->warnings = false;
  _isDead = false;
}

Ref<Object> CharacterAnimationController::GetBoneTransform(std::string_view name) {
  Load();
  const Ref<Object> bone = anim && !name.empty() ? anim->Bone(name) : nullptr;
  return bone ? bone : &Owner();
}

void CharacterAnimationController::TriggerAction(CrossFade fade) {
  if (!_isDead || fade.action == AnimationAction::Death) ForceCrossFade(fade);
}

void CharacterAnimationController::ForceCrossFade(CrossFade fade) {
  if (!CanPlay()) return;
  _crossFadeEnd = Clock::Time() + fade.fadeDuration;
  anim->CrossFade(StateOf(fade.action), fade.fadeDuration);
}

void CharacterAnimationController::ForceActionWithNormalizedTime(AnimationAction action,
                                                                 float normalizedTime) {
  if (!CanPlay()) return;
  _crossFadeEnd = 0;
  ClearActionQueue();
  anim->Play(StateOf(action), normalizedTime);
}

bool CharacterAnimationController::IsTransitioningAnimations() const {
  return Clock::Time() < _crossFadeEnd || (anim && anim->Fading());
}

void CharacterAnimationController::OnFrame() {
  constexpr float nearlyOver = 0.99f;
  static const int32_t isDead = Animator::Hash("IsDead");
  if (!_isLoaded || !CanPlay()) return;
  anim->SetBool(isDead, _isDead);
  if (_crossFadeQueue.empty() || anim->Current().normalizedTime < nearlyOver || IsTransitioningAnimations())
    return;
  const CrossFade next = _crossFadeQueue.front();
  _crossFadeQueue.pop_front();
  TriggerAction(next);
}
