#pragma once

#include "engine/objects/Object.h"
#include "game/render/motion/AnimationAction.h"

// For use beside a CharacterAnimationController: makes the figure do something every few seconds.
class RandomAnimator final : public Component {
 public:
  using enum AnimationAction;
  static void Describe(Type<RandomAnimator>& type);

  std::vector<AnimationAction> availableActions{Move1, Move2,      Move3,     Move4,     Move5,
                                                Idle,  IdleHeroic, HitReact1, HitReact2, HitReact3};

  void OnFirstFrame() override { Start(Play()); }

 private:
  Routine Play();
};

// For use beside an animator: sends the events of clips to all objects above, as "OnAnimationEvent".
class AnimationEventHandler final : public Component {
 public:
  static void Describe(Type<AnimationEventHandler>& type);

  void Action(const std::string& text) { Owner().SendUp("OnAnimationEvent", text); }
};
