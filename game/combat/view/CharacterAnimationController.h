#pragma once

#include <deque>

#include "engine/drawing/Animator.h"
#include "game/combat/view/AnimationAction.h"

// The wish to go over into an action.
struct CrossFade {
  static constexpr float DefaultFadeDuration = 0.1f;

  CrossFade(AnimationAction action, float fadeDuration = DefaultFadeDuration)
      : action(action), fadeDuration(fadeDuration) {}

  AnimationAction action;
  float fadeDuration;
};

// On every figure: has its animator play the game's actions, at once, softly or one after the other, and
// finds its bones.
// later: the listeners, the frame-exact pose and the movement speed that a battle's performers need
class CharacterAnimationController final : public Component {
 public:
  static void Describe(Type<CharacterAnimationController>& type);

  Ref<Animator> anim;  // the first one at or below the object, unless the layout names one

  void Load();
  Ref<Object> GetBoneTransform(std::string_view name);  // the figure itself, if it has no such bone

  void TriggerAction(CrossFade fade);  // the dead do nothing but die
  void ForceCrossFade(CrossFade fade);
  void ForceAction(AnimationAction action) { ForceActionWithNormalizedTime(action, 0); }
  void ForceActionWithNormalizedTime(AnimationAction action, float normalizedTime);
  void QueueAction(CrossFade fade) { _crossFadeQueue.push_back(fade); }  // when the one before has played
  void ClearActionQueue() { _crossFadeQueue.clear(); }
  bool IsTransitioningAnimations() const;

  bool IsDead() const { return _isDead; }
  void SetDead(bool dead) { _isDead = dead; }

  void OnFrame() override;

 private:
  bool CanPlay() const { return anim && anim->LayerCount() > 0; }

  std::deque<CrossFade> _crossFadeQueue;
  double _crossFadeEnd = 0;
  bool _isLoaded = false;
  bool _isDead = false;
};
