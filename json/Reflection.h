#pragma once

#include "json/Type.h"

// Objects to and from JSON: lists, maps, enums, plain values, and every class that describes itself. What a
// class lists in its Describe takes part, under the name that stands there.
namespace Json {

template <class T>
Value ParseObject(const T& object) {
  return FieldOf<T>::Write(object);
}

// Fills from what ParseObject gave: a member that is missing or null keeps its value, and a name that no
// field bears is passed over. Throws std::invalid_argument for a text that is no member of an enum.
class ObjectReading final : public Reading {
 public:
  void Problem(const std::string& text) override { throw std::invalid_argument(text); }
  bool Converts(const char*) override { return true; }
  bool Restores() const override { return true; }
};

template <class T>
void WriteToReflection(const Value& value, T& object) {
  ObjectReading reading;
  if constexpr (requires(Type<T> & type) { T::Describe(type); }) {
    TypeInfo::Of<T>().Read(&object, value, reading);
  } else {
    FieldOf<T>::Read(object, value, reading);
  }
}

// What the list holds already is filled in place; it grows, but does not shrink.
template <class T>
void WriteToReflection(const Value& value, std::vector<T>& list) {
  if (value.Size() > std::ssize(list)) list.resize(value.Size());
  for (int32_t i = 0; i < value.Size(); ++i) WriteToReflection(value[i], list[i]);
}

}  // namespace Json
