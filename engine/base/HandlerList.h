#pragma once

#include "engine/base/Action.h"

// Handlers of one kind, all called in order. The same handler may be in the list twice.
template <class... A>
class HandlerList {
 public:
  void Add(Action<A...> handler) { _handlers.push_back(std::move(handler)); }
  void Remove(const Action<A...>& handler) {
    const auto place = std::ranges::find(_handlers, handler);
    if (place != _handlers.end()) _handlers.erase(place);
  }
  void Clear() { _handlers.clear(); }
  bool IsEmpty() const { return _handlers.empty(); }
  void operator()(A... arguments) const {
    const std::vector<Action<A...>> handlers = _handlers;
    for (const Action<A...>& handler : handlers) handler(arguments...);
  }

 private:
  std::vector<Action<A...>> _handlers;
};
