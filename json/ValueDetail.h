#pragma once

// The parts of Value that must be seen to be quick. Included by Value.h only.

namespace Json {

struct Node {
  uint32_t uses = 1;

  static void Free(Value::Tag tag, Node* node);
  static void Release(Value::Tag tag, Node* node) {
    if (--node->uses == 0) Free(tag, node);
  }
};

template <class T>
  requires std::is_arithmetic_v<T>
Value::Value(T number) noexcept {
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
  if (Counted()) ++_node->uses;
}

inline Value::Value(Value&& other) noexcept : _tag(other._tag), _offset(other._offset), _long(other._long) {
  other._tag = Tag::Null;
}

inline Value& Value::operator=(const Value& other) noexcept { return *this = Value(other); }

inline Value& Value::operator=(Value&& other) noexcept {
  std::swap(_tag, other._tag);
  std::swap(_offset, other._offset);
  std::swap(_long, other._long);
  return *this;
}

inline Value::~Value() {
  if (Counted()) Node::Release(_tag, _node);
}

inline Value Factory::CreateLong(int64_t value) { return value; }

class ElementRange {
 public:
  struct Iterator {
    const Value* array;
    int32_t index;
    Value operator*() const { return array->Item(index); }
    Iterator& operator++() { return ++index, *this; }
    bool operator==(const Iterator& other) const { return index == other.index; }
  };
  explicit ElementRange(Value array) : _array(std::move(array)), _size(_array.IsArray() ? _array.Size() : 0) {}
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
  explicit MemberRange(Value object) : _object(std::move(object)) {}
  Iterator begin() const { return {this, Next(0)}; }
  Iterator end() const { return {this, -1}; }

 private:
  Member At(int32_t place) const;
  int32_t Next(int32_t place) const;  // the first used place from here on, -1 past the end
  Value _object;
};

inline ElementRange Value::Elements() const { return ElementRange(*this); }
inline MemberRange Value::Members() const { return MemberRange(*this); }

}  // namespace Json
