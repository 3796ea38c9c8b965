#pragma once

#include "game/data/records/Reward.h"
#include "json/Converter.h"

// These read members of JSON objects. If one is missing or has another type, they return the default.
namespace Helpers {

bool GetJsonValue(const Json::Value& object, std::string_view key, bool absent);
int32_t GetJsonValue(const Json::Value& object, std::string_view key, int32_t absent);
int64_t GetJsonValue(const Json::Value& object, std::string_view key, int64_t absent);  // also reads an int
float GetJsonValue(const Json::Value& object, std::string_view key, float absent);
std::string GetJsonValue(const Json::Value& object, std::string_view key, const std::string& absent);
std::string GetJsonValue(const Json::Value& object, std::string_view key, const char* absent);
// Lists and maps of these five types. Their items are converted as well as possible, and none is skipped.
template <class T>
std::vector<T> GetJsonValue(const Json::Value& object, std::string_view key, std::vector<T> absent);
template <class T>
Json::OrderedMap<T> GetJsonValue(const Json::Value& object, std::string_view key, Json::OrderedMap<T> absent);
// Throws if the text is not the name of an enum value.
template <Json::NamedEnum T>
T GetJsonValueAsEnum(const Json::Value& object, std::string_view key, T absent) {
  const Json::Value name = object[key];
  return name.IsString() ? Json::EnumFromName<T>(name.View()) : absent;
}

// The texts with these keys, without the empty ones.
std::vector<std::string> StringArrayFromJsonKeys(const Json::Value& object,
                                                 const std::vector<std::string>& keys, bool forceLowercase);
std::vector<int32_t> IntArrayFromJsonKeys(const Json::Value& object, const std::vector<std::string>& keys);
template <class T>
std::vector<T>& PadList(std::vector<T>& list, const std::type_identity_t<T>& value, int32_t count) {
  if (std::ssize(list) < count) list.resize(count, value);
  return list;
}

Json::Value RewardAsJson(const std::string& id, const std::string& type, int64_t amount, int32_t rank);
Reward RewardAsObject(const std::string& id, const std::string& type, int64_t amount, int32_t rank);

}  // namespace Helpers
