#pragma once

#include "json/Value.h"

// The memory behind the handles. Only for the files of this folder.
namespace Json {

// Memory with one count of uses for everything in it: a single text, or many texts and containers that were
// made together. A text is stored as its length, followed by its bytes.
struct Block : Node {
  uint32_t size;

  // Blocks of the usual size are kept for the next document, because getting new memory from the system takes
  // longer than filling it.
  static constexpr uint32_t usualSize = 64 * 1024 - 32;
  static Block* Make(size_t size);
  static void Free(Block* block);
  static Value MakeBytes(Tag tag, std::string_view bytes);
};

// The items directly follow the node in memory, as long as they fit there.
struct Container : Node {
  uint32_t size = 0;
  uint32_t capacity = 0;
  uint32_t home = 0;  // its place in its block; 0 if it has its own memory

  template <class N>
  static N* Make() {
    void* memory = std::malloc(sizeof(N));
    if (!memory) throw std::bad_alloc();
    return new (memory) N;
  }
  void FreeMemory();
};

struct ArrayNode : Container {
  Value* items = nullptr;

  Value& At(int32_t index);  // grows up to the index
  void Append(Value value);
  void Grow(uint32_t least);
};

struct ObjectMember {
  Value key;  // Null if the place is free; the value then says where the next free place is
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

struct ObjectNode : Container {  // its size includes the free places
  static constexpr uint32_t none = ~uint32_t{0};
  static constexpr uint32_t small = 12;  // up to this size, searching all members is fastest

  uint32_t freed = 0;
  uint32_t lastFreed = none;
  ObjectMember* members = nullptr;
  ObjectIndex* index = nullptr;

  uint32_t Count() const { return size - freed; }
  uint32_t Find(std::string_view key);
  void Set(std::string_view key, Value value) { Set(Value(key), std::move(value)); }
  void Set(Value key, Value value);
  Value Remove(std::string_view key);
  uint32_t NextUsed(uint32_t place) const;
  // For members that were added without a check: a repeated name keeps its first place and its last value.
  void UniteRepeated();

 private:
  bool HasRepeated() const;
  void Grow();
  void MakeIndex();
  void Link(uint32_t place);
};

// Makes the values of a whole tree in few blocks.
class Arena {
 public:
  explicit Arena(size_t expectedSize)
      : _expectedSize(expectedSize), _recentBits(expectedSize > 4096 ? 8 : 3) {
    ForgetRecent();
  }
  ~Arena() { Settle(); }
  Arena(const Arena&) = delete;

  // Makes room for a text and 16 more bytes. FinishText makes a value from the bytes written there.
  char* PlaceText(size_t length) {
    if (static_cast<size_t>(_end - _free) < length + textRoom) NextBlock(length + textRoom);
    return _free + sizeof(uint32_t);
  }
  Value FinishText(size_t length, Node::Tag tag = Node::Tag::String) {
    const auto size = static_cast<uint32_t>(length);
    std::memcpy(_free, &size, sizeof size);
    const auto offset = static_cast<uint32_t>(_free - reinterpret_cast<char*>(_block));
    _free += sizeof size + length;
    ++_handles;
    return Node::Make(tag, _block, offset);
  }
  Value MakeText(std::string_view text, Node::Tag tag = Node::Tag::String);
  // For less than 16 bytes, but always reads 16. A text that was stored recently is not stored again.
  Value MakeShortText(const char* text, uint32_t length);

  // Both move the handles away, and leave nulls behind.
  Value MakeArray(std::span<Value> items);
  Value MakeObject(std::span<ObjectMember> members);

 private:
  static constexpr size_t textRoom = sizeof(uint32_t) + 16;
  struct Recent {  // a short text, padded with zeros
    uint64_t low;
    uint64_t high;
    uint32_t length;
    uint32_t offset;
  };
  void ForgetRecent() { std::fill_n(_recent.begin(), 1 << _recentBits, Recent()); }

  template <class N, class Item>
  N* MakeContainer(Item* N::*place, std::span<Item> items);
  void NextBlock(size_t least);
  void Settle();

  size_t _expectedSize;
  Block* _block = nullptr;
  char* _free = nullptr;
  char* _end = nullptr;
  uint32_t _handles = 0;  // made in this block; its count gets them when it is full
  int _recentBits;
  std::array<Recent, 256> _recent;
};

inline Value Arena::MakeShortText(const char* text, uint32_t length) {
  uint64_t low;
  uint64_t high;
  std::memcpy(&low, text, sizeof low);
  std::memcpy(&high, text + sizeof low, sizeof high);
  constexpr uint64_t all = ~uint64_t{0};
  if (length < 8) {
    low &= ~(all << 8 * length);
    high = 0;
  } else {
    high &= ~(all << 8 * (length - 8));
  }
  Recent& recent = _recent[((low ^ high * 0x9E3779B97F4A7C15) * 0xD6E8FEB86659FD93) >> (64 - _recentBits)];
  if (recent.low == low && recent.high == high && recent.length == length && recent.offset) {
    ++_handles;
    return Node::Make(Node::Tag::String, _block, recent.offset);
  }
  char* place = PlaceText(length);
  std::memcpy(place, &low, sizeof low);
  std::memcpy(place + sizeof low, &high, sizeof high);
  recent = {low, high, length, static_cast<uint32_t>(_free - reinterpret_cast<char*>(_block))};
  return FinishText(length);
}

struct BuilderNode : Node {
  Value held;
};

// Rounds toward zero. A number that does not fit gives the nearest limit, and NaN gives 0.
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

// These count no uses. So they are faster than a range, and safe while other threads also read.
template <class Visit>
void ForEachElement(const Value& value, Visit visit) {
  if (const ArrayNode* array = ArrayOf(value)) {
    for (uint32_t i = 0; i < array->size; ++i) visit(array->items[i]);
  } else {
    for (const Value& item : value.Elements()) visit(item);
  }
}

template <class Visit>
void ForEachMember(const Value& value, Visit visit) {
  if (const ObjectNode* object = ObjectOf(value)) {
    for (uint32_t i = 0; i < object->size; ++i) {
      if (!object->members[i].key.IsNull()) visit(object->members[i].key.View(), object->members[i].value);
    }
  } else {
    for (const auto& [key, item] : value.Members()) visit(key, item);
  }
}

}  // namespace Json
