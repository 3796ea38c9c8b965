#pragma once

#include "json/Standard.h"

namespace Json {

enum class ValueType : int32_t {
  Null = 0,
  Boolean = 1,
  Int = 2,
  Long = 3,
  Float = 4,
  String = 5,
  Data = 6,
  Array = 7,
  Object = 8,
};

struct Node;
struct Member;
class ElementRange;
class MemberRange;

// One value of a JSON tree: a small handle, cheap to pass by value. Copies share their arrays and objects;
// only Factory::Clone makes a deep copy. Reading never fails: a value that is missing, or of another kind,
// reads as null, 0, false or no text. Only one thread at a time may use a tree, even if it only reads it.
// Several threads may read a compiled file.
class Value {
 public:
  Value() noexcept = default;
  Value(std::nullptr_t) = delete;
  template <class T>
  requires std::is_arithmetic_v<T> Value(T number)
  noexcept;
  Value(const char* text) : Value(std::string_view(text)) {}
  Value(const std::string& text) : Value(std::string_view(text)) {}
  Value(std::string_view text);

  Value(const Value& other) noexcept;
  Value(Value&& other) noexcept;
  Value& operator=(const Value& other) noexcept;
  Value& operator=(Value&& other) noexcept;
  ~Value();

  // Array({1, "two"}) and Object({{"key", 1}}) write a small tree in place.
  static Value Array(std::initializer_list<Value> items = {});
  static Value Object(std::initializer_list<Member> members = {});
  static Value Data(std::string_view bytes);

  ValueType Type() const { return _tag <= Tag::Object ? static_cast<ValueType>(_tag) : ShownType(); }
  bool IsNull() const { return Type() == ValueType::Null; }
  bool IsBoolean() const { return Type() == ValueType::Boolean; }
  bool IsInt() const { return Type() == ValueType::Int; }
  bool IsLong() const { return Type() == ValueType::Long; }
  bool IsFloat() const { return Type() == ValueType::Float; }
  bool IsString() const { return Type() == ValueType::String; }
  bool IsData() const { return Type() == ValueType::Data; }
  bool IsArray() const { return Type() == ValueType::Array; }
  bool IsObject() const { return Type() == ValueType::Object; }
  bool IsInteger() const { return IsBoolean() || IsInt() || IsLong(); }
  bool IsReal() const { return IsFloat(); }
  bool IsNumber() const { return IsInteger() || IsReal(); }

  bool AsBoolean() const;
  int32_t AsInt() const;
  int64_t AsLong() const;
  float AsFloat() const;
  std::optional<std::string> AsString() const;
  std::optional<std::string_view> AsData() const;  // valid as long as the value

  // AsString, with "" for no text.
  std::string Text() const;
  // The text of a String, without a copy and valid as long as the value; "" for every other kind.
  std::string_view View() const { return _tag == Tag::String ? Bytes() : ShownView(); }

  // Reading past an array's end extends the array with null. A negative index throws std::out_of_range.
  Value Item(int32_t index) const;
  Value Item(std::string_view key) const;
  void SetItem(int32_t index, Value value) const;
  void SetItem(std::string_view key, Value value) const;
  Value operator[](int32_t index) const { return Item(index); }
  Value operator[](std::string_view key) const { return Item(key); }
  Value operator[](const char* key) const { return Item(std::string_view(key)); }
  bool Has(std::string_view key) const;

  int32_t Size() const;  // for a text, its UTF-16 units
  bool IsEmpty() const;
  std::vector<std::string> MemberNames() const;
  void Append(Value value) const;
  Value Remove(int32_t index) const;
  Value Remove(std::string_view key) const;

  // for (Json::Value item : value.Elements()), for (auto [key, item] : value.Members())
  ElementRange Elements() const;
  MemberRange Members() const;

  // Whether both are the same value, not merely an equal one.
  bool Is(const Value& other) const;

 private:
  friend struct Node;
  friend class ElementRange;
  friend class MemberRange;

  // Numbered as ValueType. Builder and Compiled stand for the value that they hold or show.
  enum class Tag : uint8_t {
    Null,
    Boolean,
    Int,
    Long,
    Float,
    String,
    Data,
    Array,
    Object,
    Builder,
    Compiled
  };

  Value(Tag tag, Node* node, uint32_t offset = 0) noexcept : _tag(tag), _offset(offset), _node(node) {}
  bool Counted() const { return _tag >= Tag::String; }
  ValueType ShownType() const;
  std::string_view ShownView() const;
  Value Part(uint32_t position) const;  // of a compiled file; null for position 0
  std::string_view Bytes() const;       // of a String or Data

  Tag _tag = Tag::Null;
  uint32_t _offset = 0;  // of a text in its block, of a compiled value in its file
  union {
    bool _boolean;
    int32_t _int;
    int64_t _long = 0;
    float _float;
    Node* _node;
  };
};

struct Member {
  std::string_view key;
  Value value;
};

class Factory {
 public:
  static const Value Null;

  static Value CreateBoolean(bool value) { return value; }
  static Value CreateInt(int32_t value) { return value; }
  static Value CreateLong(int64_t value);
  static Value CreateFloat(float value) { return value; }
  static Value CreateString(const std::optional<std::string>& text) { return Value(text ? *text : ""); }
  static Value CreateData(std::string_view bytes) { return Value::Data(bytes); }
  static Value CreateArray(const std::vector<Value>& items = {});
  static Value CreateObject(const std::vector<std::pair<std::string, Value>>& members = {});
  static Value Clone(const Value& value);
};

}  // namespace Json

#include "json/ValueDetail.h"
