#pragma once

#include "json/Parser.h"
#include "json/Text.h"
#include "json/Type.h"
#include "json/Writer.h"

// Converts objects to and from JSON: plain values, enums, lists, arrays, maps, and classes with a Describe.
//
//   const Json::Value saved = Json::Parser::ParseObject(hero, Json::ParseObjectFlag::AllPublic);
//   Json::Writer::WriteToReflection(saved, hero, Json::ParseObjectFlag::AllPublic);
namespace Json {

// Converts values as well as possible, and throws std::invalid_argument for those that cannot be converted.
class ObjectReading final : public Reading {
 public:
  explicit ObjectReading(ParseObjectFlag flags) : _flags(flags) {}
  void Problem(const std::string& text) override { throw std::invalid_argument(text); }
  bool Converts(const char*) override { return true; }
  std::optional<ParseObjectFlag> Restores() const override { return _flags; }

 private:
  ParseObjectFlag _flags;
};

// The key of a map that a member's name stands for: a text, a whole number or an enum.
template <class Key>
std::optional<Key> KeyFromName(std::string_view name) {
  if constexpr (std::is_integral_v<Key>) {
    return ParseInteger(name, std::numeric_limits<Key>::min(), std::numeric_limits<Key>::max());
  } else if constexpr (NamedEnum<Key>) {
    const std::optional<int32_t> value = EnumTableOf(Key()).Read(name);
    return value ? std::optional(static_cast<Key>(*value)) : std::nullopt;
  } else {
    return Key(name);
  }
}

// Reads into an existing object. A record or a map keeps the members that the value does not name, and a list
// or an array keeps its elements beyond the value's end. Lists can grow; arrays cannot.
template <class T>
void FillInPlace(T& object, const Value& value, Reading& reading) {
  if constexpr (Described<T>) {
    TypeInfo::Of<T>().Read(&object, value, reading);
  } else if constexpr (requires { typename T::mapped_type; }) {
    for (const auto& [name, item] : value.Members()) {
      const auto key = KeyFromName<std::remove_const_t<typename T::value_type::first_type>>(name);
      if (!key) return reading.Problem("\"" + std::string(name) + "\" cannot be a key of this map");
      FieldOf<typename T::mapped_type>::Read(object[*key] = {}, item, reading);
    }
  } else if constexpr (std::ranges::range<T> && !std::derived_from<T, std::string>) {
    if constexpr (requires { object.resize(0); })
      object.resize(std::max<size_t>(object.size(), value.Size()));
    for (int32_t i = 0; i < std::min<int64_t>(value.Size(), std::ssize(object)); ++i) {
      FillInPlace(object[i], value[i], reading);
    }
  } else {
    FieldOf<T>::Read(object, value, reading);
  }
}

template <class T, size_t N>
struct FieldOf<std::array<T, N>> : PlainField<std::array<T, N>> {
  static void Read(std::array<T, N>& field, const Value& value, Reading& reading) {
    if (value.IsArray() || reading.Converts("a list is expected")) FillInPlace(field = {}, value, reading);
  }
  static Value Write(const std::array<T, N>& field, ParseObjectFlag flags = allFields) {
    const Value list = Value::Array();
    for (const T& item : field) list.Append(WriteField(item, flags));
    return list;
  }
};

template <class Key, class T>
struct FieldOf<std::map<Key, T>> : PlainField<std::map<Key, T>> {
  static void Read(std::map<Key, T>& field, const Value& value, Reading& reading) {
    if (value.IsObject() || reading.Converts("an object is expected"))
      FillInPlace(field = {}, value, reading);
  }
  static Value Write(const std::map<Key, T>& field, ParseObjectFlag flags = allFields) {
    const Value members = Value::Object();
    for (const auto& [key, item] : field)
      members.SetItem(WriteField(key, flags).Text(), WriteField(item, flags));
    return members;
  }
};

template <class T>
Value Parser::ParseObject(const T& object, ParseObjectFlag flags) {
  return WriteField(object, flags);
}

template <class T>
void Writer::WriteToReflection(const Value& value, T& object, ParseObjectFlag flags) {
  ObjectReading reading(flags);
  FillInPlace(object, value, reading);
}

}  // namespace Json
