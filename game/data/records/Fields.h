#pragma once

#include "json/Type.h"

// What design data holds besides numbers, texts and lists. Records and rows of tables declare such fields,
// list them once in their Describe, and are read by that list.

// Texts that name something that lies elsewhere. The game takes them as texts; the check of the content looks
// up whether they lead anywhere.
struct TextId : std::string {
  static std::string_view What() { return "text"; }
};
struct SpriteId : std::string {
  static std::string_view What() { return "sprite"; }
};
struct AssetId : std::string {
  static std::string_view What() { return "asset"; }
};

// "Arena" for ArenaPrototype: the name of the records of that class in the database.
std::string CategoryOf(const std::type_info& record);

// The id of a record.
template <class Record>
struct Id : std::string {
  static std::string_view What() {
    static const std::string category = CategoryOf(typeid(Record));
    return category;
  }
};

// A text that is read in lower case.
template <class Text = std::string>
struct Lower : Text {
  static constexpr bool lower = true;
};

std::string LowerCase(std::string text);

namespace Json {

template <class T>
requires(std::derived_from<T, std::string> && !std::same_as<T, std::string>) struct FieldOf<T>
    : PlainField<T> {
  static void Read(T& field, const Value& value, Reading& reading) {
    FieldOf<std::string>::Read(field, value, reading);
    if constexpr (requires { T::lower; }) field.assign(LowerCase(field));
    if constexpr (requires { T::What(); }) {
      if (!field.empty()) reading.Names(T::What(), field);
    }
  }
  static Value Write(const T& field) { return std::string_view(field); }
};

}  // namespace Json

// Takes every value as well as it can be taken: content is checked when it is packed, not when it is played.
class DataReading final : public Json::Reading {
 public:
  void Problem(const std::string&) override {}
  bool Converts(const char*) override { return true; }
};

template <class T>
T ReadData(const Json::Value& value) {
  T data{};
  DataReading reading;
  Json::FieldOf<T>::Read(data, value, reading);
  return data;
}
