#pragma once

#include "engine/base/Tracked.h"

// A callback. If it is bound to an owner, it does nothing once the owner is gone.
//
//   Action<int> buy(this, &Shop::OnBuy);              // equal to another one of the same object and method
//   Action<int> later(this, [this](int count) {...});  // equal to its own copies only
template <class... A>
class Action {
 public:
  Action() = default;
  Action(std::nullptr_t) {}

  template <class O, class M>
  requires std::is_member_function_pointer_v<M> Action(O* owner, M method)
      : _life(Ref<O>(owner).LifeOf()), _owned(true), _object(owner) {
    static_assert(sizeof method == sizeof _method);
    std::memcpy(_method, &method, sizeof method);
    _call = [](const Action& action, A... arguments) {
      M bound;
      std::memcpy(&bound, action._method, sizeof bound);
      (static_cast<O*>(action._object)->*bound)(std::forward<A>(arguments)...);
    };
  }

  template <class O, class F>
  requires(std::is_invocable_v<F, A...> && !std::is_member_function_pointer_v<F>) Action(O* owner, F function)
      : Action(std::move(function)) {
    _life = Ref<O>(owner).LifeOf();
    _owned = true;
  }

  template <class F>
  requires(std::is_invocable_v<F, A...> && !std::is_base_of_v<Action, F>) Action(F function)
      : _closure(std::make_shared<F>(std::move(function))) {
    _object = _closure.get();
    _call = [](const Action& action, A... arguments) {
      (*static_cast<F*>(action._object))(std::forward<A>(arguments)...);
    };
  }

  // Whether it is set, and its owner still exists.
  explicit operator bool() const { return _call && (!_owned || _life.Alive()); }
  // Whether it is set, but its owner is gone. Code that waits for this callback must then go on by itself.
  bool FellSilent() const { return _call && _owned && !_life.Alive(); }

  void operator()(A... arguments) const {
    if (!*this) return;
    const Action held = *this;  // the call may replace or free this very action
    held._call(held, std::forward<A>(arguments)...);
  }

  bool operator==(const Action& other) const {
    return _call == other._call && _object == other._object && _life == other._life &&
           std::memcmp(_method, other._method, sizeof _method) == 0;
  }

 private:
  LifeLink _life;
  bool _owned = false;
  void* _object = nullptr;
  void (*_call)(const Action&, A...) = nullptr;
  alignas(void*) char _method[2 * sizeof(void*)] = {};
  std::shared_ptr<void> _closure;
};
