#pragma once

#include "engine/base/Query.h"
#include "engine/objects/Routine.h"
#include "engine/toolkit/Tween.h"

// Plays groups of animations one after another.
class TweenQueue final : public Tracked {
 public:
  // Starts a group, and returns the tween with which the group ends. If there is none, the queue ends there.
  using TweenGroup = Query<Ref<Tween>()>;

  void Add(TweenGroup group) { _tweenQueue.push_back(std::move(group)); }
  // Null if it is already running. If its routine is stopped from outside, it counts as running forever.
  std::optional<RoutineHandle> Run(Component& runner, Action<> onFinished = {});
  bool IsRunning() const { return _isRunning; }

 private:
  Routine Play(Action<> onFinished);

  std::vector<TweenGroup> _tweenQueue;
  bool _isRunning = false;
};

// Unique numbers for Tween::tweenGroup.
class TweenGroups {
 public:
  static int32_t GetNewTweenGroup() { return _nextTweenGroup++; }

 private:
  static inline int32_t _nextTweenGroup = 0;
};
