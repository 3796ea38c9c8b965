#pragma once

#include "engine/base/HandlerList.h"

// Reports each new value to its observers. An observer that was added twice is called once.
template <class... A>
class Observed {
 public:
  void AddObserver(const Action<A...>& observer) {
    RemoveObserver(observer);
    _observers.Add(observer);
  }
  void RemoveObserver(const Action<A...>& observer) { _observers.Remove(observer); }

 protected:
  void NotifyObservers(A... news) const { _observers(news...); }

 private:
  HandlerList<A...> _observers;
};
