#pragma once

#include <deque>

#include "engine/base/HandlerList.h"
#include "engine/drawing/Animator.h"
#include "game/render/motion/AnimationAction.h"

// A request to fade into an action.
struct CrossFade {
  static constexpr float DefaultFadeDuration = 0.1f;

  CrossFade(AnimationAction action, float fadeDuration = DefaultFadeDuration)
      : action(action), fadeDuration(fadeDuration) {}

  AnimationAction action;
  float fadeDuration;
};

// For every figure, on its object or above it: makes its animator play the game's actions, at once, with a
// fade or in a queue, and finds its bones.
class CharacterAnimationController final : public Component {
 public:
  static constexpr float AnimationFramerate = Clip::Rate;
  static void Describe(Type<CharacterAnimationController>& type);

  Ref<Animator> anim;  // the first one at or below the object, unless the layout names one
  float movementDampTime = 0;

  // --- checked in each frame while the figure is loaded. A state that is not an action counts as None.
  HandlerList<AnimationAction, AnimationAction> onTransitionBegin;     // from, to
  HandlerList<AnimationAction, AnimationAction> onTransitionComplete;  // from, to
  HandlerList<AnimationAction, float> onAnimationUpdate;               // the progress; 1 is the end

  void Load();
  Ref<Object> GetBoneTransform(std::string_view name);  // the figure itself, if it has no such bone

  // --- playing. Unknown names do nothing.
  void TriggerAction(CrossFade fade);  // for the dead, only Death works
  void TriggerAction(std::string_view name);
  void ForceCrossFade(CrossFade fade);
  void ForceAction(AnimationAction action) { ForceActionWithNormalizedTime(action, 0); }
  void ForceAction(std::string_view name);
  void ForceActionWithNormalizedTime(AnimationAction action, float normalizedTime);
  void ForceActionWithFrame(AnimationAction action, int32_t frame);
  void QueueAction(CrossFade fade) { _crossFadeQueue.push_back(fade); }  // plays after the one before
  void QueueAction(std::string_view name);
  void QueueActions(std::span<const CrossFade> fades);
  void ClearActionQueue() { _crossFadeQueue.clear(); }
  void CancelCurrentAction() { _crossFadeEnd = 0; }
  bool CrossFadeInProgress() const;
  bool IsTransitioningAnimations() const { return CrossFadeInProgress() || (anim && anim->Fading()); }
  AnimationAction CurrentAction() const { return _currentAction; }

  void SetAnimationSpeed(float speed);  // and the speed of movement
  void SetMovementSpeed(float speed) { _movementSpeed = speed < 0.00001f ? 0 : speed; }
  bool IsDead() const { return _isDead; }
  void SetDead(bool dead) { _isDead = dead; }

  void OnFrame() override;

 private:
  bool CanPlay() const { return anim && anim->LayerCount() > 0; }
  bool IsTransitionAllowed(AnimationAction action) const {
    return !_isDead || action == AnimationAction::Death;
  }
  void TellListeners();
  void PlayQueued();

  std::deque<CrossFade> _crossFadeQueue;
  std::map<std::string, Ref<Object>, std::less<>> _nodeCache;
  double _crossFadeEnd = 0;
  float _animationSpeed = 1, _movementSpeed = 0;
  int32_t _prevStateHash = 0, _nextStateHash = 0;
  AnimationAction _currentAction = AnimationAction::None;
  bool _isLoaded = false;
  bool _isDead = false;
};
