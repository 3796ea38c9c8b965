#pragma once

#include "engine/toolkit/Tween.h"
#include "game/cellar/Listening.h"

// Plays the tweens of a layout when events of the game arrive.
class UIPlayTweenOnEvent final : public Component {
 public:
  JSON_MEMBER_ENUM(Direction, Reverse = -1, Toggle = 0, Forward = 1);
  JSON_MEMBER_ENUM(EnableCondition, DoNothing, EnableThenPlay, IgnoreDisabledState);
  JSON_MEMBER_ENUM(DisableCondition, DisableAfterReverse = -1, DoNotDisable = 0, DisableAfterForward = 1);

  struct TweenEventGroup {
    static void Describe(Type<TweenEventGroup>& type);

    std::string eventName;
    int32_t tweenGroup = 0;  // of the tweens that play
    bool forward = true;
    Direction playDirection = Direction::Forward;
    bool resetOnPlay = false, resetIfDisabled = false;
    EnableCondition ifDisabledOnPlay = EnableCondition::DoNothing;
    DisableCondition disableWhenFinished = DisableCondition::DoNotDisable;  // only without tweens
    bool includeChildren = false;
    Handlers onFinished;  // after the last tween

    std::vector<Ref<Tween>> running;
  };
  static void Describe(Type<UIPlayTweenOnEvent>& type);

  std::vector<TweenEventGroup> eventTweenGroups;
  Ref<Object> tweenTarget;  // if unset, its own object

  void Play(bool forward, size_t group);  // by the group's index in the list

  void OnFirstFrame() override;

 private:
  void PlayTween(Tween& tween, bool forward, size_t group);
  void OnTweenFinished(const Ref<Tween>& tween, size_t group);

  Listening _heard;
};
