#pragma once

#include "json/Enum.h"
#include "json/OrderedMap.h"
#include "json/Value.h"

namespace Json {

// Reads values as a certain type. With a default, only a value of exactly that type is accepted: the text
// "1", read as a float, gives the default. Without a default, the value is converted as well as possible.
class Converter {
 public:
  static bool AsBoolean(const Value& data) { return data.AsBoolean(); }
  static int32_t AsInt(const Value& data) { return data.AsInt(); }
  static int64_t AsLong(const Value& data) { return data.AsLong(); }
  static float AsFloat(const Value& data) { return data.AsFloat(); }
  static std::optional<std::string> AsString(const Value& data) { return data.AsString(); }
  static std::optional<std::string_view> AsData(const Value& data) { return data.AsData(); }

  static bool AsBoolean(const Value& data, bool defaultValue) {
    return data.IsBoolean() ? data.AsBoolean() : defaultValue;
  }
  static int32_t AsInt(const Value& data, int32_t defaultValue) {
    return data.IsInt() ? data.AsInt() : defaultValue;
  }
  static int64_t AsLong(const Value& data, int64_t defaultValue) {
    return data.IsLong() ? data.AsLong() : defaultValue;
  }
  static float AsFloat(const Value& data, float defaultValue) {
    return data.IsFloat() ? data.AsFloat() : defaultValue;
  }
  static std::string AsString(const Value& data, std::string_view defaultValue) {
    return std::string(data.IsString() ? data.View() : defaultValue);
  }
  static std::optional<std::string> AsString(const Value& data, std::nullopt_t) {
    return data.IsString() ? data.AsString() : std::nullopt;
  }
  static std::string_view AsData(const Value& data, std::string_view defaultValue) {
    return data.AsData().value_or(defaultValue);
  }

  // Converts each element as well as possible. If the value is no array, this returns the default.
  static std::vector<std::string> AsStringList(const Value& data,
                                               std::vector<std::string> defaultValue = {}) {
    return AsList(data, std::move(defaultValue), &Value::Text);
  }
  static std::vector<int32_t> AsIntList(const Value& data, std::vector<int32_t> defaultValue = {}) {
    return AsList(data, std::move(defaultValue), &Value::AsInt);
  }
  static std::vector<float> AsFloatList(const Value& data, std::vector<float> defaultValue = {}) {
    return AsList(data, std::move(defaultValue), &Value::AsFloat);
  }
  static std::vector<int64_t> AsLongList(const Value& data, std::vector<int64_t> defaultValue = {}) {
    return AsList(data, std::move(defaultValue), &Value::AsLong);
  }

  // By the exact name. "A, B" gives both values together, and a number in a text gives that number.
  template <NamedEnum T>
  static T AsEnum(const Value& data, T defaultValue = T()) {
    const std::optional<int32_t> value = EnumTableOf(T()).Read(data.View());
    return value ? static_cast<T>(*value) : defaultValue;
  }
  template <NamedEnum T>
  static std::vector<T> AsEnumList(const Value& data) {
    return AsObjectList<T>(data, [](const Value& item) { return AsEnum<T>(item); });
  }
  // Has one element for each part of the value, even if that is no array.
  template <NamedEnum T>
  static std::vector<T> AsEnumArray(const Value& data) {
    return AsObjectArray<T>(data, [](const Value& item) { return AsEnum<T>(item); });
  }

  template <class T, class Convert>
  static T AsObject(const Value& data, Convert convert) {
    return std::invoke(convert, data);
  }
  template <class T, class Convert>
  static std::vector<T> AsObjectList(const Value& data, Convert convert) {
    std::vector<T> list;
    if (data.IsArray()) list.reserve(data.Size());
    for (const Value& item : data.Elements()) list.push_back(std::invoke(convert, item));
    return list;
  }
  template <class T, class Convert>
  static std::vector<T> AsObjectArray(const Value& data, Convert convert) {
    std::vector<T> array = AsObjectList<T>(data, std::move(convert));
    array.resize(data.Size());
    return array;
  }
  template <class T, class Convert>
  static OrderedMap<T> AsObjectDictionary(const Value& data, Convert convert) {
    OrderedMap<T> map;
    for (const auto& [key, item] : data.Members()) map[key] = std::invoke(convert, item);
    return map;
  }

 private:
  template <class T, class Read>
  static std::vector<T> AsList(const Value& data, std::vector<T> defaultValue, Read read) {
    if (!data.IsArray()) return defaultValue;
    return AsObjectList<T>(data, read);
  }
};

}  // namespace Json
