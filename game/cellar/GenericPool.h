#pragma once

#include <deque>

#include "json/Standard.h"

// Reuses objects that are needed often, first in, first out. It does not reset them.
template <class T>
class GenericPool {
 public:
  using Generator = std::function<std::unique_ptr<T>()>;

  explicit GenericPool(Generator objectGenerator) : _objectGenerator(std::move(objectGenerator)) {
    if (!_objectGenerator) throw std::invalid_argument("objectGenerator");
  }

  std::unique_ptr<T> GetObject() {
    if (_objects.empty()) return _objectGenerator();
    std::unique_ptr<T> oldest = std::move(_objects.front());
    _objects.pop_front();
    return oldest;
  }
  void PutObject(std::unique_ptr<T> object) { _objects.push_back(std::move(object)); }
  void Drain() { _objects.clear(); }
  int32_t Count() const { return static_cast<int32_t>(_objects.size()); }

 private:
  std::deque<std::unique_ptr<T>> _objects;
  Generator _objectGenerator;
};
