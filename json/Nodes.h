#pragma once

#include "json/Value.h"

// What stands behind the handles. Only the files of this folder look in here.
namespace Json {

// Memory with one count for everything in it: a single text, or all texts and containers of a parsed
// document. A text is its length, then its bytes.
struct Block : Node {
  static Block* Make(size_t size);
  static Value MakeBytes(Tag tag, std::string_view bytes);
};

struct ArrayNode : Node {
  uint32_t size = 0;
  uint32_t capacity = 0;
  Value* items = nullptr;

  Value& At(int32_t index);  // grows up to the index
  void Append(Value value);
  void Grow(uint32_t least);
};

struct ObjectMember {
  Value key;  // Null in a freed place, whose value then tells the next freed place
  Value value;
};

// Finds the members of a large object. Made when first needed.
struct ObjectIndex {
  struct Link {
    uint32_t hash;
    uint32_t next;
  };
  std::vector<uint32_t> heads;
  std::vector<Link> links;  // one for each place
};

struct ObjectNode : Node {
  static constexpr uint32_t none = ~uint32_t{0};

  uint32_t places = 0;  // used and freed ones
  uint32_t capacity = 0;
  uint32_t freed = 0;
  uint32_t lastFreed = none;
  ObjectMember* members = nullptr;
  ObjectIndex* index = nullptr;

  uint32_t Size() const { return places - freed; }
  uint32_t Find(std::string_view key);
  void Set(std::string_view key, Value value);
  Value Remove(std::string_view key);
  uint32_t NextUsed(uint32_t place) const;

 private:
  void Grow();
  void MakeIndex();
  void Link(uint32_t place, std::string_view key);
};

struct BuilderNode : Node {
  Value held;
};

// Toward zero; what does not fit gives the nearest limit, and what is no number 0.
int32_t ToInt(double number);
int64_t ToLong(double number);

// The value itself, or what a builder holds.
inline const Value& Held(const Value& value) {
  const Value* held = &value;
  while (Node::TagOf(*held) == Node::Tag::Builder) held = &static_cast<BuilderNode*>(Node::Of(*held))->held;
  return *held;
}

inline ArrayNode* ArrayOf(const Value& value) {
  const Value& held = Held(value);
  return Node::TagOf(held) == Node::Tag::Array ? static_cast<ArrayNode*>(Node::Of(held)) : nullptr;
}

inline ObjectNode* ObjectOf(const Value& value) {
  const Value& held = Held(value);
  return Node::TagOf(held) == Node::Tag::Object ? static_cast<ObjectNode*>(Node::Of(held)) : nullptr;
}

}  // namespace Json
