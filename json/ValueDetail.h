#pragma once

// The parts of Value that are inline for speed. Only for Value.h.

namespace Json {

// What handles refer to and count: a container, a builder's place, a file, or a block that holds many texts.
struct Node {
  uint32_t uses = 1;

  using Tag = Value::Tag;
  static Tag TagOf(const Value& value) { return value._tag; }
  static Node* Of(const Value& value) { return value._node; }
  static uint32_t OffsetOf(const Value& value) { return value._offset; }
  static Value Make(Tag tag, Node* node, uint32_t offset = 0) { return Value(tag, node, offset); }

  // Several threads may read one compiled file, so its uses are counted atomically.
  static void Retain(Tag tag, Node* node) {
    if (tag == Tag::Compiled) return RetainFile(node);
    ++node->uses;
  }
  static void Release(Tag tag, Node* node) {
    if (tag == Tag::Compiled || --node->uses == 0) Free(tag, node);
  }

 private:
  static void RetainFile(Node* node);
  static void Free(Tag tag, Node* node);
};

template <class T>
requires std::is_arithmetic_v<T> Value::Value(T number)
noexcept {
  if constexpr (std::is_same_v<T, bool>) {
    _tag = Tag::Boolean;
    _boolean = number;
  } else if constexpr (std::is_floating_point_v<T>) {
    _tag = Tag::Float;
    _float = static_cast<float>(number);
  } else if constexpr (sizeof(T) < 4 || (sizeof(T) == 4 && std::is_signed_v<T>)) {
    _tag = Tag::Int;
    _int = number;
  } else {
    _tag = Tag::Long;
    _long = static_cast<int64_t>(number);
  }
}

inline Value::Value(const Value& other) noexcept
    : _tag(other._tag), _offset(other._offset), _long(other._long) {
  if (Counted()) Node::Retain(_tag, _node);
}

inline Value::Value(Value&& other) noexcept : _tag(other._tag), _offset(other._offset), _long(other._long) {
  other._tag = Tag::Null;
}

inline Value& Value::operator=(const Value& other) noexcept {
  return *this = Value(other);
}

inline Value& Value::operator=(Value&& other) noexcept {
  std::swap(_tag, other._tag);
  std::swap(_offset, other._offset);
  std::swap(_long, other._long);
  return *this;
}

inline Value::~Value() {
  if (Counted()) Node::Release(_tag, _node);
}

inline std::string_view Value::Bytes() const {
  const char* place = reinterpret_cast<const char*>(_node) + _offset;
  uint32_t length;
  std::memcpy(&length, place, sizeof length);
  return {place + sizeof length, length};
}

inline Value Factory::CreateLong(int64_t value) {
  return value;
}

class ElementRange {
 public:
  struct Iterator {
    const Value* array;
    int32_t index;
    Value operator*() const;
    Iterator& operator++() { return ++index, *this; }
    bool operator==(const Iterator& other) const { return index == other.index; }
  };
  explicit ElementRange(const Value& array);
  Iterator begin() const { return {&_array, 0}; }
  Iterator end() const { return {&_array, _size}; }

 private:
  Value _array;
  int32_t _size;
};

class MemberRange {
 public:
  struct Iterator {
    const MemberRange* range;
    int32_t place;
    Member operator*() const { return range->At(place); }
    Iterator& operator++() { return place = range->Next(place + 1), *this; }
    bool operator==(const Iterator& other) const { return place == other.place; }
  };
  explicit MemberRange(const Value& object);
  Iterator begin() const { return {this, Next(0)}; }
  Iterator end() const { return {this, -1}; }

 private:
  Member At(int32_t place) const;
  int32_t Next(int32_t place) const;  // the first used place from here on, -1 past the end
  Value _object;
};

inline ElementRange Value::Elements() const {
  return ElementRange(*this);
}
inline MemberRange Value::Members() const {
  return MemberRange(*this);
}

}  // namespace Json
