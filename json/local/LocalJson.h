#pragma once

#include "json/Builder.h"
#include "json/Compiler.h"
#include "json/Reflection.h"

// A second, smaller JSON library: it has no binary data, accepts more kinds of text, and has its own compiled
// form. It uses the storage of Json, but its own types, so that values of the two cannot be mixed up.
namespace LocalJson {

enum class ValueType : int32_t {
  Null = 0,
  Boolean = 1,
  Int = 2,
  Long = 3,
  Float = 4,
  String = 5,
  Array = 6,
  Object = 7,
};

using Json::ParseObjectFlag;

class Value {
 public:
  Value() = default;
  template <class T>
  requires(std::constructible_from<Json::Value, T> && !std::derived_from<std::remove_cvref_t<T>, Json::Value>)
      Value(T&& plain)
      : _value(std::forward<T>(plain)) {}

  ValueType Type() const;
  bool IsNull() const { return Type() == ValueType::Null; }
  bool IsBoolean() const { return Type() == ValueType::Boolean; }
  bool IsInt() const { return Type() == ValueType::Int; }
  bool IsLong() const { return Type() == ValueType::Long; }
  bool IsFloat() const { return Type() == ValueType::Float; }
  bool IsString() const { return Type() == ValueType::String; }
  bool IsArray() const { return Type() == ValueType::Array; }
  bool IsObject() const { return Type() == ValueType::Object; }

  bool AsBoolean() const { return _value.AsBoolean(); }
  int32_t AsInt() const { return _value.AsInt(); }
  int64_t AsLong() const { return _value.AsLong(); }
  float AsFloat() const { return _value.AsFloat(); }
  std::optional<std::string> AsString() const { return _value.AsString(); }

  Value operator[](int32_t index) const { return Wrap(_value[index]); }
  Value operator[](std::string_view key) const { return Wrap(_value[key]); }
  Value operator[](const char* key) const { return Wrap(_value[key]); }
  void SetItem(int32_t index, const Value& item) const { _value.SetItem(index, item._value); }
  void SetItem(std::string_view key, const Value& item) const { _value.SetItem(key, item._value); }

  int32_t Size() const { return _value.Size(); }
  bool IsEmpty() const { return IsNull() || (Type() >= ValueType::String && Size() == 0); }
  std::vector<std::string> MemberNames() const { return _value.MemberNames(); }
  template <class Visit>
  void ForeachArray(Visit visit) const {
    int32_t index = 0;
    for (const Json::Value& item : _value.Elements()) visit(index++, Wrap(item));
  }
  template <class Visit>
  void ForeachObject(Visit visit) const {
    for (const auto& [key, item] : _value.Members()) visit(key, Wrap(item));
  }

 private:
  friend class Builder;
  friend class Factory;
  friend class Merger;
  friend class Parser;
  friend class Writer;
  friend class Compiler;
  friend struct Json::FieldOf<Value>;
  static Value Wrap(Json::Value value);

  Json::Value _value;
};

class Factory {
 public:
  static const Value Null;

  static Value CreateBoolean(bool value) { return value; }
  static Value CreateInt(int32_t value) { return value; }
  static Value CreateLong(int64_t value) { return value; }
  static Value CreateFloat(float value) { return value; }
  static Value CreateString(const std::optional<std::string>& text) { return text.value_or(""); }
  static Value CreateArray(const std::vector<Value>& items = {});
  static Value CreateObject(const std::vector<std::pair<std::string, Value>>& members = {});
  static Value Clone(const Value& value) { return Value::Wrap(Json::Factory::Clone(value._value)); }
};

// Writes a tree by assignment, as Json::Builder does.
class Builder : public Value {
 public:
  class Place {
   public:
    Place& operator=(const Value& item);
    operator Builder() const;
    Place operator[](std::string_view key) const { return Place(_place[key]); }
    Place operator[](const char* key) const { return Place(_place[key]); }
    Place operator[](int32_t index) const { return Place(_place[index]); }

   private:
    friend class Builder;
    explicit Place(Json::Builder::Place place) : _place(std::move(place)) {}
    Json::Builder::Place _place;
  };

  Builder() : Builder(Value()) {}
  Builder(const Value& held);
  Place operator[](std::string_view key) const { return Place(_builder[key]); }
  Place operator[](const char* key) const { return Place(_builder[key]); }
  Place operator[](int32_t index) const { return Place(_builder[index]); }

  // Converts an item, or a list or a map of items. Items of unsupported types become null: small and unsigned
  // numbers, doubles, and lists and maps inside others.
  template <class T>
  static Builder Build(const T& items);

 private:
  template <class T>
  static Builder BuildItem(const T& item);

  Json::Builder _builder;
};

template <class T>
Builder Builder::BuildItem(const T& item) {
  if constexpr (std::is_enum_v<T>) {
    return Value(static_cast<int32_t>(item));
  } else if constexpr (std::derived_from<T, Value> || std::convertible_to<T, std::string_view> ||
                       std::same_as<T, bool> || std::same_as<T, int32_t> || std::same_as<T, int64_t> ||
                       std::same_as<T, float>) {
    return Value(item);
  } else {
    return Value();
  }
}

template <class T>
Builder Builder::Build(const T& items) {
  if constexpr (requires { typename T::mapped_type; }) {
    const Value object = Factory::CreateObject();
    for (const auto& [key, item] : items) object.SetItem(std::string_view(key), BuildItem(item));
    return object;
  } else if constexpr (std::ranges::range<T> && !std::convertible_to<T, std::string_view>) {
    std::vector<Value> list;
    for (const auto& item : items) list.push_back(BuildItem(item));
    return Factory::CreateArray(list);
  } else {
    return BuildItem(items);
  }
}

class Merger {
 public:
  static void Merge(Value& target, const Value& options);
};

class Parser {
 public:
  class ParseException : public std::runtime_error {
   public:
    using std::runtime_error::runtime_error;
  };
  // Like Json::Parser, but a closing bracket, a colon or a comma in place of a value is read as null.
  static Value Parse(std::string_view text);
  template <class T>
  static Value ParseObject(const T& object, ParseObjectFlag flags) {
    return Value::Wrap(Json::Parser::ParseObject(object, flags));
  }
};

class Writer {
 public:
  // Like Json::Writer, but escapes only quotation marks in text.
  static std::string Write(const Value& value, bool prettyPrint = true, std::string_view tab = "    ",
                           int32_t startingCapacity = 256);
  template <class T>
  static void WriteToReflection(const Value& value, T& object, ParseObjectFlag flags) {
    Json::Writer::WriteToReflection(value._value, object, flags);
  }
  static void WriteToObjectReflection(const Value& value, void* object, ParseObjectFlag flags,
                                      const Json::TypeInfo& type) {
    Json::Writer::WriteToObjectReflection(value._value, object, flags, type);
  }
};

// The header and the containers are those of Json::Compiler. Members keep their order, and fewer kinds of
// value are used.
class Compiler {
 public:
  class CompilerException : public std::runtime_error {
   public:
    using std::runtime_error::runtime_error;
  };
  static std::string Compile(const Value& value, uint32_t fileVersion = 0, uint32_t stringHashSalt = 0);
  static Value Parse(std::string file, uint32_t fileVersion = 0);
  // Hashes the UTF-16 units of the text.
  static uint32_t FnvHash32String(std::string_view text, uint32_t seed);
  static constexpr auto FnvHash32Data = &Json::Compiler::FnvHash32Data;
  static constexpr auto FnvHash32UInt = &Json::Compiler::FnvHash32UInt;
};

}  // namespace LocalJson

// A field takes such a value unchanged. It is written as an empty object.
template <>
struct Json::FieldOf<LocalJson::Value> : PlainField<LocalJson::Value> {
  static void Read(LocalJson::Value& field, const Value& value, Reading&) { field._value = value; }
  static Value Write(const LocalJson::Value&) { return Value::Object(); }
};
