#pragma once

#include "json/Type.h"

// Types for the fields of design data, besides numbers, texts and lists. Records and table rows declare such
// fields, and list them once in their Describe, by which they are read.

// Texts that refer to something elsewhere. The game reads them as plain texts; the check of the content looks
// up whether that thing exists.
struct TextId : std::string {
  static std::string_view What() { return "text"; }
};
struct SpriteId : std::string {
  static std::string_view What() { return "sprite"; }
};
struct AssetId : std::string {
  static std::string_view What() { return "asset"; }
};

// "vorsk://skyholm?room=heroes", "ui://show?uikey=..."
struct LinkId : std::string {
  static std::string_view What() { return "place for the link"; }
};
// A key in a Screens.json.
struct ScreenId : std::string {
  static std::string_view What() { return "screen"; }
};
// The "roomName" of a room in the hub.
struct RoomId : std::string {
  static std::string_view What() { return "room"; }
};
// One of the "badges" of GlobalConfig.txt.
struct BadgeId : std::string {
  static std::string_view What() { return "badge"; }
};
struct UISoundId : std::string {  // of UISounds.json
  static std::string_view What() { return "UI sound"; }
};

struct MoveId : std::string {
  static std::string_view What() { return "move"; }
};
// The staging of a move, or one that all moves share.
struct StagingId : std::string {
  static std::string_view What() { return "staging"; }
};
// A synergy that has a record, or a character's own one.
struct SynergyName : std::string {
  static std::string_view What() { return "synergy"; }
};
struct CostId : std::string {
  static std::string_view What() { return "cost"; }
};
struct AIProfileId : std::string {
  static std::string_view What() { return "AI profile"; }
};
struct OfferId : std::string {
  static std::string_view What() { return "offer"; }
};
// A record of any kind that a player can own.
struct ItemId : std::string {
  static std::string_view What() { return "item"; }
};

// The id of a record. The record's class only needs to be declared.
template <class Record>
struct Id : std::string {
  // "Arena" for ArenaPrototype: the name of such records in the database.
  static constexpr std::string_view What() {
    std::string_view name = __PRETTY_FUNCTION__;  // ends with "[with Record = ArenaPrototype; ...]"
    name.remove_prefix(name.find("Record = ") + 9);
    return name.substr(0, name.find("Prototype"));
  }
};

// A number that has a range. The game accepts any number. The check of the content reports those outside the
// range, and also a missing one if 0 is outside.
template <int64_t Least, int64_t Most, class Number = int32_t>
struct Within {
  constexpr Within() = default;
  constexpr explicit Within(Number written) : number(written) {}
  constexpr Within& operator=(Number written) {
    number = written;
    return *this;
  }
  constexpr operator Number() const { return number; }

  Number number = 0;
};
constexpr int64_t anyAmount = std::numeric_limits<int64_t>::max();
std::string RangeExpected(int64_t least, int64_t most);  // "at least 1 is expected"
template <int64_t Least, class Number = int32_t>
using AtLeast = Within<Least, anyAmount, Number>;

// A text that is converted to lower case when it is read.
template <class Text = std::string>
struct Lower : Text {
  static constexpr bool lower = true;
};

// Does not depend on the player's language.
std::string LowerCase(std::string text);

// A record that is written as the list of its fields' values, in their order.
template <class Record>
struct Listed : Record {};

namespace Json {

template <class T>
struct FieldOf<Listed<T>> {
  static void Read(Listed<T>& field, const Value& value, Reading& reading) {
    if (!value.IsArray()) return reading.Problem("a list is expected");
    const std::vector<Field>& fields = TypeInfo::Of<T>().Fields();
    if (value.Size() != std::ssize(fields)) {
      reading.Problem(std::to_string(fields.size()) + " values are expected");
    }
    for (int32_t i = 0; i < std::min<int32_t>(value.Size(), std::ssize(fields)); ++i) {
      reading.Enter(fields[i].name);
      fields[i].kind->read(fields[i].In(static_cast<T*>(&field)), value[i], reading);
      reading.Leave();
    }
  }
  static Value Write(const Listed<T>& field, ParseObjectFlag flags = allFields) {
    Value list = Value::Array();
    for (const Field& part : TypeInfo::Of<T>().Fields()) {
      list.Append(part.kind->write(part.In(static_cast<const T*>(&field)), flags));
    }
    return list;
  }
  static void Copy(Listed<T>& to, const Listed<T>& from, Copying& copying) {
    FieldOf<T>::Copy(to, from, copying);
  }
};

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

template <int64_t Least, int64_t Most, class Number>
struct FieldOf<Within<Least, Most, Number>> : PlainField<Within<Least, Most, Number>> {
  static void Read(Within<Least, Most, Number>& field, const Value& value, Reading& reading) {
    FieldOf<Number>::Read(field.number, value, reading);
    const bool isMore = Most != anyAmount && field.number > static_cast<Number>(Most);
    if (field.number >= static_cast<Number>(Least) && !isMore) return;
    reading.Problem(RangeExpected(Least, Most));
  }
  static Value Write(const Within<Least, Most, Number>& field) { return field.number; }
};

}  // namespace Json

// Accepts every value as well as possible: content is checked when it is packed, not when it is played.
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

// Reads only the fields that the value contains and that are not empty there.
template <class T>
void ReadPresent(T& data, const Json::Value& value) {
  DataReading reading;
  for (const Json::Field& field : Json::TypeInfo::Of<T>().Fields()) {
    const Json::Value given = value[field.name];
    if (!given.IsEmpty()) field.kind->read(field.In(&data), given, reading);
  }
}
