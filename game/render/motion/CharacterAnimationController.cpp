#include "game/render/motion/CharacterAnimationController.h"

#include "engine/base/Clock.h"

namespace {

const Json::Registered<CharacterAnimationController> registered;

// Indexed by the action's value.
const std::vector<int32_t>& StateHashes() {
  static const std::vector<int32_t> hashes = [] {
    std::vector<int32_t> all{0};
    while (all.size() <= static_cast<size_t>(AnimationAction::HitStand)) {
      const std::string_view name = Json::NameOf(static_cast<AnimationAction>(all.size()));
      all.push_back(Animator::Hash(std::string(Animator::Layer) + std::string(name)));
    }
    return all;
  }();
  return hashes;
}

int32_t StateOf(AnimationAction action) {
  return StateHashes().at(static_cast<size_t>(action));
}

AnimationAction ActionOf(int32_t state) {
  const auto found = std::ranges::find(StateHashes(), state);
  return static_cast<AnimationAction>(found == StateHashes().end() ? 0 : found - StateHashes().begin());
}

AnimationAction ActionNamed(std::string_view name) {
  return ActionOf(Animator::Hash(std::string(Animator::Layer) + std::string(name)));
}

}  // namespace

void CharacterAnimationController::Describe(Type<CharacterAnimationController>& type) {
  type.Base<Component>();
  JSON_FIELDS(CharacterAnimationController, anim, movementDampTime);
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
  if (!anim || name.empty()) return &Owner();
  auto known = _nodeCache.find(name);
  if (known == _nodeCache.end() || !known->second)
    known = _nodeCache.insert_or_assign(std::string(name), anim->Bone(name)).first;
  return known->second ? known->second : &Owner();
}

// --- playing

void CharacterAnimationController::TriggerAction(CrossFade fade) {
  if (IsTransitionAllowed(fade.action)) ForceCrossFade(fade);
}

void CharacterAnimationController::TriggerAction(std::string_view name) {
  if (ActionNamed(name) != AnimationAction::None) TriggerAction(ActionNamed(name));
}

void CharacterAnimationController::ForceCrossFade(CrossFade fade) {
  if (!CanPlay()) return;
  _crossFadeEnd = Clock::Time() + fade.fadeDuration;
  anim->CrossFade(StateOf(fade.action), fade.fadeDuration);
}

void CharacterAnimationController::ForceAction(std::string_view name) {
  if (ActionNamed(name) != AnimationAction::None) ForceAction(ActionNamed(name));
}

void CharacterAnimationController::ForceActionWithNormalizedTime(AnimationAction action,
                                                                 float normalizedTime) {
  if (!CanPlay()) return;
  CancelCurrentAction();
  ClearActionQueue();
  anim->Play(StateOf(action), normalizedTime);
}

void CharacterAnimationController::ForceActionWithFrame(AnimationAction action, int32_t frame) {
  ForceAction(action);
  if (const Ref<Clip> clip = CanPlay() ? anim->CurrentClip() : nullptr)
    anim->Play(StateOf(action), static_cast<float>(frame) / (clip->length * AnimationFramerate));
}

void CharacterAnimationController::QueueAction(std::string_view name) {
  if (ActionNamed(name) != AnimationAction::None) QueueAction(ActionNamed(name));
}

void CharacterAnimationController::QueueActions(std::span<const CrossFade> fades) {
  _crossFadeQueue.insert(_crossFadeQueue.end(), fades.begin(), fades.end());
}

bool CharacterAnimationController::CrossFadeInProgress() const {
  return Clock::Time() < _crossFadeEnd;
}

// Takes effect at once, so that the figure stays in sync with a timeline that has just changed its speed.
void CharacterAnimationController::SetAnimationSpeed(float speed) {
  _animationSpeed = speed;
  SetMovementSpeed(speed);
  if (anim) anim->speed = speed;
}

// --- every frame

void CharacterAnimationController::OnFrame() {
  static const int32_t isDead = Animator::Hash("IsDead"), movementSpeed = Animator::Hash("MovementSpeed");
  if (!_isLoaded || !CanPlay()) return;
  anim->speed = _animationSpeed;
  anim->SetFloat(movementSpeed, _movementSpeed, movementDampTime, Clock::FrameTime());
  anim->SetBool(isDead, _isDead);
  TellListeners();
  PlayQueued();
}

void CharacterAnimationController::TellListeners() {
  const Animator::StateInfo now = anim->Current();
  if (std::exchange(_prevStateHash, now.id) != now.id) {
    const AnimationAction left = std::exchange(_currentAction, ActionOf(now.id));
    onTransitionComplete(left, _currentAction);
  }
  const int32_t next = anim->Next().id;
  if (std::exchange(_nextStateHash, next) != next && next != 0 && IsTransitionAllowed(ActionOf(next)))
    onTransitionBegin(_currentAction, ActionOf(next));
  onAnimationUpdate(_currentAction, now.normalizedTime);
}

// A state that leads to another one by itself is over when that transition begins.
void CharacterAnimationController::PlayQueued() {
  constexpr float nearlyOver = 0.99f;
  if (_crossFadeQueue.empty() || CrossFadeInProgress()) return;
  if (!anim->LeadsOn() && (anim->Fading() || anim->Current().normalizedTime < nearlyOver)) return;
  const CrossFade next = _crossFadeQueue.front();
  _crossFadeQueue.pop_front();
  TriggerAction(next);
}
