#pragma once

#include "engine/base/Query.h"
#include "engine/objects/Routine.h"
#include "engine/toolkit/Tween.h"

// Plays groups of animations one after another.
class TweenQueue final : public Tracked {
 public:
  // Starts a group, and returns the tween whose end is the group's. Without one the queue ends there.
  using TweenGroup = Query<Ref<Tween>()>;

  void Add(TweenGroup group) { _tweenQueue.push_back(std::move(group)); }
  // Nothing while it runs already. One whose routine is stopped from outside counts as running for good.
  std::optional<RoutineHandle> Run(Component& runner, Action<> onFinished = {});
  bool IsRunning() const { return _isRunning; }

 private:
  Routine Play(Action<> onFinished);

  std::vector<TweenGroup> _tweenQueue;
  bool _isRunning = false;
};

// Numbers for Tween::tweenGroup that nobody else uses.
class TweenGroups {
 public:
  static int32_t GetNewTweenGroup() { return _nextTweenGroup++; }

 private:
  static inline int32_t _nextTweenGroup = 0;
};
