#pragma once

#include "json/Value.h"

namespace Json {

// Writes a tree by assignment:
//
//   Json::Builder body;
//   body["controller"] = "BattleController";
//   body["data"]["count"] = 5;
//
// A builder is an ordinary value. Later changes through it are visible wherever it is held. An assignment by
// key or index turns whatever the builder held into an object or an array.
class Builder : public Value {
 public:
  class Place;

  Builder() : Builder(Value()) {}
  Builder(Value held);
  template <class T>
  requires(std::convertible_to<T, Value> && !std::derived_from<std::remove_cvref_t<T>, Value>)
      Builder(T&& held)
      : Builder(Value(std::forward<T>(held))) {}
  Builder(const std::vector<Value>& items) : Builder(Factory::CreateArray(items)) {}
  Builder(const std::vector<std::pair<std::string, Value>>& members)
      : Builder(Factory::CreateObject(members)) {}

  // The builder of a member or an element. The first call creates it in the tree.
  Builder Get(std::string_view key) const { return GetPlace(key); }
  Builder Get(int32_t index) const { return GetPlace(index); }
  void Set(std::string_view key, const Value& item) const;
  void Set(int32_t index, const Value& item) const;

  Place operator[](std::string_view key) const;
  Place operator[](const char* key) const;
  Place operator[](int32_t index) const;

  // An object or an array of converted items, or one converted item.
  template <class Items, class Convert>
  static Builder Build(const Items& items, Convert convert);

 private:
  template <class Key>
  Builder GetPlace(Key key) const;
};

// A member or element that may not be there yet.
class Builder::Place {
 public:
  Place& operator=(const Value& item);
  Place& operator=(const Place& other) { return *this = Value(Builder(other)); }
  Place(const Place&) = default;

  operator Builder() const;
  Place operator[](std::string_view key) const { return Reach()[key]; }
  Place operator[](const char* key) const { return Reach()[key]; }
  Place operator[](int32_t index) const { return Reach()[index]; }

 private:
  friend class Builder;
  Place(const Builder& parent, std::string_view key) : _parent(parent), _key(key) {}
  Place(const Builder& parent, int32_t index) : _parent(parent), _index(index) {}
  Builder Reach() const;

  Builder _parent;
  std::string _key;
  std::optional<int32_t> _index;  // none for a member
};

inline Builder::Place Builder::operator[](std::string_view key) const {
  return {*this, key};
}
inline Builder::Place Builder::operator[](const char* key) const {
  return {*this, std::string_view(key)};
}
inline Builder::Place Builder::operator[](int32_t index) const {
  return {*this, index};
}

template <class Items, class Convert>
Builder Builder::Build(const Items& items, Convert convert) {
  if constexpr (requires { typename Items::mapped_type; }) {
    Value object = Value::Object();
    for (const auto& [key, item] : items) object.SetItem(std::string_view(key), convert(item));
    return object;
  } else if constexpr (std::ranges::range<Items> && !std::convertible_to<Items, std::string_view>) {
    Value array = Value::Array();
    for (const auto& item : items) array.Append(convert(item));
    return array;
  } else {
    return Value(convert(items));
  }
}

}  // namespace Json
