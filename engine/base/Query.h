#pragma once

#include "engine/base/Action.h"

// An Action that returns a value. If it is not set, or its owner is gone, it returns an empty R.
//
//   Query<int64_t()> left(this, &Offer::SecondsLeft);
template <class Signature>
class Query;

template <class R, class... A>
class Query<R(A...)> {
 public:
  Query() = default;
  Query(std::nullptr_t) {}

  template <class O, class M>
  requires std::is_member_function_pointer_v<M> Query(O* owner, M method)
      : _ask(owner, Answering(std::bind_front(method, owner))) {}

  template <class O, class F>
  requires(std::is_invocable_r_v<R, F, A...> && !std::is_member_function_pointer_v<F>)
      Query(O* owner, F function)
      : _ask(owner, Answering(std::move(function))) {}

  template <class F>
  requires(std::is_invocable_r_v<R, F, A...> && !std::is_base_of_v<Query, F>) Query(F function)
      : _ask(Answering(std::move(function))) {}

  explicit operator bool() const { return static_cast<bool>(_ask); }
  bool FellSilent() const { return _ask.FellSilent(); }

  R operator()(A... arguments) const {
    R answer{};
    _ask(answer, std::forward<A>(arguments)...);
    return answer;
  }

 private:
  template <class F>
  static auto Answering(F function) {
    return [function = std::move(function)](R& answer, A... arguments) mutable {
      answer = function(std::forward<A>(arguments)...);
    };
  }

  Action<R&, A...> _ask;
};
