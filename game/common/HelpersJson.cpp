#include "game/common/HelpersJson.h"
#include "game/cellar/Fields.h"

namespace {

template <class T>
T Converted(const Json::Value& value) {
  if constexpr (std::is_same_v<T, bool>) return value.AsBoolean();
  if constexpr (std::is_same_v<T, int32_t>) return value.AsInt();
  if constexpr (std::is_same_v<T, int64_t>) return value.AsLong();
  if constexpr (std::is_same_v<T, float>) return value.AsFloat();
  if constexpr (std::is_same_v<T, std::string>) return value.Text();
}

}  // namespace

bool Helpers::GetJsonValue(const Json::Value& object, std::string_view key, bool absent) {
  return Json::Converter::AsBoolean(object[key], absent);
}

int32_t Helpers::GetJsonValue(const Json::Value& object, std::string_view key, int32_t absent) {
  return Json::Converter::AsInt(object[key], absent);
}

int64_t Helpers::GetJsonValue(const Json::Value& object, std::string_view key, int64_t absent) {
  const Json::Value member = object[key];
  return member.IsInt() || member.IsLong() ? member.AsLong() : absent;
}

float Helpers::GetJsonValue(const Json::Value& object, std::string_view key, float absent) {
  return Json::Converter::AsFloat(object[key], absent);
}

std::string Helpers::GetJsonValue(const Json::Value& object, std::string_view key,
                                  const std::string& absent) {
  return Json::Converter::AsString(object[key], std::string_view(absent));
}

// Without this overload, a string literal would be taken for a bool.
std::string Helpers::GetJsonValue(const Json::Value& object, std::string_view key, const char* absent) {
  return GetJsonValue(object, key, std::string(absent));
}

template <class T>
std::vector<T> Helpers::GetJsonValue(const Json::Value& object, std::string_view key, std::vector<T> absent) {
  const Json::Value member = object[key];
  return member.IsArray() ? Json::Converter::AsObjectList<T>(member, Converted<T>) : std::move(absent);
}

template <class T>
Json::OrderedMap<T> Helpers::GetJsonValue(const Json::Value& object, std::string_view key,
                                          Json::OrderedMap<T> absent) {
  const Json::Value member = object[key];
  return member.IsObject() ? Json::Converter::AsObjectDictionary<T>(member, Converted<T>) : std::move(absent);
}

#define COLLECTIONS_OF(T)                                                                              \
  template std::vector<T> Helpers::GetJsonValue(const Json::Value&, std::string_view, std::vector<T>); \
  template Json::OrderedMap<T> Helpers::GetJsonValue(const Json::Value&, std::string_view,             \
                                                     Json::OrderedMap<T>)
COLLECTIONS_OF(bool);
COLLECTIONS_OF(int32_t);
COLLECTIONS_OF(int64_t);
COLLECTIONS_OF(float);
COLLECTIONS_OF(std::string);
#undef COLLECTIONS_OF

std::vector<std::string> Helpers::StringArrayFromJsonKeys(const Json::Value& object,
                                                          const std::vector<std::string>& keys,
                                                          bool forceLowercase) {
  std::vector<std::string> texts;
  for (const std::string& key : keys) {
    std::string text = object[key].Text();
    if (!text.empty()) texts.push_back(forceLowercase ? LowerCase(std::move(text)) : std::move(text));
  }
  return texts;
}

std::vector<int32_t> Helpers::IntArrayFromJsonKeys(const Json::Value& object,
                                                   const std::vector<std::string>& keys) {
  std::vector<int32_t> numbers;
  for (const std::string& key : keys) numbers.push_back(object[key].AsInt());
  return numbers;
}

Json::Value Helpers::RewardAsJson(const std::string& id, const std::string& type, int64_t amount,
                                  int32_t rank) {
  return Json::Value::Object(
      {{"ID", id}, {"Type", type}, {"Amount", Json::Factory::CreateLong(amount)}, {"Rank", rank}});
}

Reward Helpers::RewardAsObject(const std::string& id, const std::string& type, int64_t amount, int32_t rank) {
  return {.ID = id, .Type = type, .Amount = amount, .Rank = rank};
}
