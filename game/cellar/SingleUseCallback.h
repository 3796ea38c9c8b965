#pragma once

#include "engine/base/Action.h"

// A callback that runs at most once, no matter how often it or one of its copies is invoked.
template <class... A>
class SingleUseCallback {
 public:
  SingleUseCallback() = default;
  SingleUseCallback(std::nullptr_t) {}
  SingleUseCallback(Action<A...> callback) : _callback(std::make_shared<Action<A...>>(std::move(callback))) {}
  template <class F>
  requires std::is_invocable_v<F, A...> SingleUseCallback(F function)
      : SingleUseCallback(Action<A...>(std::move(function))) {}

  bool IsUsed() const { return !_callback || !*_callback; }

  void Invoke(A... arguments) const {
    if (!_callback) return;
    const Action<A...> callback = std::exchange(*_callback, nullptr);
    callback(arguments...);
  }

  // Also invokes callbacks that are added to the list while this runs.
  static void Invoke(const std::vector<SingleUseCallback>& callbacks, A... arguments) {
    for (size_t i = 0; i < callbacks.size(); ++i) callbacks[i].Invoke(arguments...);
  }

  // One callback that invokes all of them, in their order.
  static SingleUseCallback Bundle(std::vector<SingleUseCallback> callbacks) {
    return SingleUseCallback(
        [callbacks = std::move(callbacks)](A... arguments) { Invoke(callbacks, arguments...); });
  }

 private:
  std::shared_ptr<Action<A...>> _callback;
};

// Makes a callback for each of several tasks, and runs another one when all of them have been invoked.
class SingleUseCallbackGroup {
 public:
  SingleUseCallbackGroup(int32_t count, SingleUseCallback<> onAllComplete) {
    auto left = std::make_shared<int32_t>(count);
    for (int32_t i = 0; i < count; ++i) {
      _callbacks.emplace_back([left, onAllComplete] {
        if (--*left <= 0) onAllComplete.Invoke();
      });
    }
    _left = std::move(left);
  }

  int32_t Count() const { return static_cast<int32_t>(_callbacks.size()); }
  int32_t Returned() const { return Count() - *_left; }
  SingleUseCallback<> Item(int32_t index) const {
    return index >= 0 && index < Count() ? _callbacks[index] : SingleUseCallback<>();
  }

 private:
  std::vector<SingleUseCallback<>> _callbacks;
  std::shared_ptr<int32_t> _left;
};

// Counts the users of something, and calls back when the first one comes and when the last one goes.
class ReferenceCounterAction {
 public:
  ReferenceCounterAction() = default;
  ReferenceCounterAction(Action<> onReferenced, Action<> onDereferenced)
      : _onReferenced(std::move(onReferenced)), _onDereferenced(std::move(onDereferenced)) {}

  void Inc() {
    if (_count <= 0) _onReferenced();
    ++_count;
  }
  void Dec() {
    if (_count < 1) return;
    if (--_count == 0) _onDereferenced();
  }
  void Clear() {
    if (_count > 0) _onDereferenced();
    _count = 0;
  }
  int32_t Count() const { return _count; }
  bool IsReferenced() const { return _count > 0; }

 private:
  Action<> _onReferenced, _onDereferenced;
  int32_t _count = 0;
};
