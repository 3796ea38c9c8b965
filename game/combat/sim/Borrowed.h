#pragma once

#include "json/Standard.h"

// A temporary object from a pool. It is empty at first, and returns to the pool at the end of the scope. A
// turn needs many short-lived lists, and this way none of them is allocated twice.
//
//   const Borrowed<CombatantList> enemies;
//   TargetUtils::FindEnemyTargets(combatant, targets, *enemies);
template <class T>
class Borrowed {
 public:
  Borrowed() {
    if (_spare.empty()) {
      _lent = std::make_unique<T>();
    } else {
      _lent = std::move(_spare.back());
      _spare.pop_back();
    }
  }
  ~Borrowed() {
    if (!_lent) return;
    if constexpr (requires { _lent->clear(); }) {
      _lent->clear();
    } else {
      _lent->Clear();
    }
    _spare.push_back(std::move(_lent));
  }
  Borrowed(Borrowed&&) = default;
  Borrowed& operator=(Borrowed&& other) noexcept {
    _lent.swap(other._lent);
    return *this;
  }

  T& operator*() const { return *_lent; }
  T* operator->() const { return _lent.get(); }

 private:
  std::unique_ptr<T> _lent;
  static inline std::vector<std::unique_ptr<T>> _spare;
};
