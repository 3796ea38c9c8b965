#pragma once

#include "json/Standard.h"

// An enum whose members can be read and written by name, declared at once with its table of names:
//
//   JSON_ENUM(HeroStat, None, Health, Speed = 21, Fastest = Speed);
//
//   class BattleManager {
//    public:
//     JSON_MEMBER_ENUM(DamageType, None, Physical, Energy = 4);  // inside a class
//
//   Json::NameOf(HeroStat::Speed)               "Speed"
//   Json::EnumFromName<HeroStat>("Speed")       HeroStat::Speed; throws for an unknown name
//   Json::Converter::AsEnum<HeroStat>(value)    HeroStat::None if the value is not valid
//
// Both declare an enum class on int32_t, so a forward declaration is `enum class HeroStat : int32_t;`.
#define JSON_ENUM(Name, ...) JSON_ENUM_WITH_NAMES(inline, Name, __VA_ARGS__)
#define JSON_MEMBER_ENUM(Name, ...) JSON_ENUM_WITH_NAMES(friend, Name, __VA_ARGS__)

// Declares the members a second time, as variables that record their values.
#define JSON_ENUM_WITH_NAMES(specifier, Name, ...)          \
  enum class Name : int32_t;                                \
  specifier const ::Json::EnumTable& EnumTableOf(Name) {    \
    static const ::Json::EnumTable table = [] {             \
      [[maybe_unused]] ::Json::EnumMemberValue __VA_ARGS__; \
      return ::Json::EnumTable(#Name, #__VA_ARGS__);        \
    }();                                                    \
    return table;                                           \
  }                                                         \
  enum class Name : int32_t { __VA_ARGS__ }

namespace Json {

class EnumTable {
 public:
  struct Member {
    std::string_view name;
    int32_t value;
  };

  // Takes the values that were recorded since the last table was made.
  EnumTable(std::string_view name, std::string_view members);

  std::string_view Name() const { return _name; }
  std::string Expected() const;  // "a name of Season is expected: Spring, Winter"
  const std::vector<Member>& Members() const { return _members; }

  std::string_view NameOf(int32_t value) const;  // "" for a value without a member
  std::optional<int32_t> Find(std::string_view name) const;
  // Accepts a name, several names such as "A, B" for all of them together, or a decimal number.
  std::optional<int32_t> Read(std::string_view text) const;

 private:
  std::string_view _name;
  std::vector<Member> _members;
};

class EnumMemberValue {
 public:
  EnumMemberValue();
  EnumMemberValue(int32_t value);
  EnumMemberValue(const EnumMemberValue& other) : EnumMemberValue(other._value) {}
  operator int32_t() const { return _value; }

 private:
  int32_t _value;
};

template <class T>
concept NamedEnum = std::is_enum_v<T> && requires(T value) {
  EnumTableOf(value);
};

template <NamedEnum T>
std::string_view NameOf(T value) {
  return EnumTableOf(value).NameOf(static_cast<int32_t>(value));
}

template <NamedEnum T>
T EnumFromName(std::string_view name) {
  const EnumTable& table = EnumTableOf(T());
  if (const std::optional<int32_t> value = table.Find(name)) return static_cast<T>(*value);
  throw std::invalid_argument(std::string(table.Name()) + " has no member \"" + std::string(name) + "\"");
}

}  // namespace Json
