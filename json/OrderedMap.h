#pragma once

#include "json/Standard.h"

namespace Json {

// A map with texts as keys. It keeps them in the order in which they were added.
template <class T>
class OrderedMap {
 public:
  using mapped_type = T;
  using value_type = std::pair<std::string, T>;
  using iterator = typename std::vector<value_type>::iterator;
  using const_iterator = typename std::vector<value_type>::const_iterator;

  iterator begin() { return _items.begin(); }
  iterator end() { return _items.end(); }
  const_iterator begin() const { return _items.begin(); }
  const_iterator end() const { return _items.end(); }
  size_t size() const { return _items.size(); }
  bool empty() const { return _items.empty(); }
  void reserve(size_t size) { _items.reserve(size), _places.reserve(size); }
  void clear() { _items.clear(), _places.clear(); }

  bool contains(std::string_view key) const { return _places.contains(key); }
  iterator find(std::string_view key) { return _items.begin() + PlaceOf(key); }
  const_iterator find(std::string_view key) const { return _items.begin() + PlaceOf(key); }
  T& at(std::string_view key) { return _items.at(PlaceOf(key)).second; }
  const T& at(std::string_view key) const { return _items.at(PlaceOf(key)).second; }

  T& operator[](std::string_view key) {
    const auto [place, isNew] = _places.try_emplace(std::string(key), _items.size());
    if (isNew) _items.emplace_back(key, T());
    return _items[place->second].second;
  }

  bool erase(std::string_view key) {
    const size_t place = PlaceOf(key);
    if (place == _items.size()) return false;
    _places.erase(_places.find(key));
    _items.erase(_items.begin() + place);
    for (size_t i = place; i < _items.size(); ++i) _places.find(_items[i].first)->second = i;
    return true;
  }

 private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  size_t PlaceOf(std::string_view key) const {
    const auto found = _places.find(key);
    return found == _places.end() ? _items.size() : found->second;
  }

  std::vector<value_type> _items;
  std::unordered_map<std::string, size_t, Hash, std::equal_to<>> _places;
};

}  // namespace Json
