#include "json/Compiled.h"

#include <atomic>

namespace Json {
namespace {

constexpr uint32_t smallObject = 12;  // up to here a look through all members is quickest

uint32_t Hash(std::string_view key) {
  return static_cast<uint32_t>(std::hash<std::string_view>()(key));
}

// Handles may be moved as bytes: nobody holds the address of one.
template <class T>
void Enlarge(T*& items, uint32_t size, uint32_t& capacity, uint32_t least) {
  capacity = std::max({least, capacity * 2, uint32_t{4}});
  T* larger = static_cast<T*>(std::malloc(capacity * sizeof(T)));
  if (!larger) throw std::bad_alloc();
  if (size) std::memcpy(static_cast<void*>(larger), items, size * sizeof(T));
  std::free(static_cast<void*>(items));
  items = larger;
}

}  // namespace

Block* Block::Make(size_t size) {
  void* memory = std::malloc(sizeof(Block) + size);
  if (!memory) throw std::bad_alloc();
  return new (memory) Block;
}

Value Block::MakeBytes(Tag tag, std::string_view bytes) {
  if (bytes.size() > std::numeric_limits<int32_t>::max()) throw std::length_error("A text is too long");
  const auto length = static_cast<uint32_t>(bytes.size());
  Block* block = Make(sizeof length + length);
  char* place = reinterpret_cast<char*>(block + 1);
  std::memcpy(place, &length, sizeof length);
  if (length) std::memcpy(place + sizeof length, bytes.data(), length);
  return Node::Make(tag, block, sizeof(Block));
}

void ArrayNode::Grow(uint32_t least) {
  Enlarge(items, size, capacity, least);
}

void ArrayNode::Append(Value value) {
  if (size == capacity) Grow(size + 1);
  new (items + size++) Value(std::move(value));
}

Value& ArrayNode::At(int32_t index) {
  if (index < 0) throw std::out_of_range("A negative index: " + std::to_string(index));
  const auto place = static_cast<uint32_t>(index);
  if (place >= capacity) Grow(place + 1);
  while (size <= place) new (items + size++) Value();
  return items[place];
}

uint32_t ObjectNode::Find(std::string_view key) {
  if (places > smallObject) {
    if (!index) MakeIndex();
    const uint32_t hash = Hash(key);
    uint32_t place = index->heads[hash & (index->heads.size() - 1)];
    while (place != none && (index->links[place].hash != hash || members[place].key.View() != key)) {
      place = index->links[place].next;
    }
    return place;
  }
  for (uint32_t place = 0; place < places; ++place) {
    if (members[place].key.IsString() && members[place].key.View() == key) return place;
  }
  return none;
}

void ObjectNode::Set(std::string_view key, Value value) {
  uint32_t place = Find(key);
  if (place != none) {
    members[place].value = std::move(value);
    return;
  }
  Value name(key);
  if (lastFreed != none) {
    place = lastFreed;
    lastFreed = static_cast<uint32_t>(members[place].value.AsInt());
    --freed;
  } else {
    if (places == capacity) Grow();
    place = places++;
    new (members + place) ObjectMember();
  }
  members[place] = {std::move(name), std::move(value)};
  if (index) Link(place, members[place].key.View());
}

Value ObjectNode::Remove(std::string_view key) {
  const uint32_t place = Find(key);
  if (place == none) return {};
  if (index) {
    uint32_t* to = &index->heads[index->links[place].hash & (index->heads.size() - 1)];
    while (*to != place) to = &index->links[*to].next;
    *to = index->links[place].next;
  }
  Value removed = std::move(members[place].value);
  members[place] = {Value(), Value(static_cast<int32_t>(lastFreed))};
  lastFreed = place;
  ++freed;
  return removed;
}

uint32_t ObjectNode::NextUsed(uint32_t place) const {
  while (place < places && members[place].key.IsNull()) ++place;
  return place < places ? place : none;
}

void ObjectNode::Grow() {
  Enlarge(members, places, capacity, places + 1);
  delete index;  // it is made for the capacity
  index = nullptr;
}

void ObjectNode::MakeIndex() {
  index = new ObjectIndex;
  index->heads.assign(std::bit_ceil(capacity), none);
  index->links.resize(capacity);
  for (uint32_t place = NextUsed(0); place != none; place = NextUsed(place + 1))
    Link(place, members[place].key.View());
}

void ObjectNode::Link(uint32_t place, std::string_view key) {
  const uint32_t hash = Hash(key);
  uint32_t& head = index->heads[hash & (index->heads.size() - 1)];
  index->links[place] = {hash, head};
  head = place;
}

void Node::RetainFile(Node* node) {
  std::atomic_ref(node->uses).fetch_add(1, std::memory_order_relaxed);
}

void Node::Free(Tag tag, Node* node) {
  switch (tag) {
    case Tag::String:
    case Tag::Data:
      return std::free(node);
    case Tag::Array: {
      auto* array = static_cast<ArrayNode*>(node);
      std::destroy_n(array->items, array->size);
      std::free(static_cast<void*>(array->items));
      delete array;
      return;
    }
    case Tag::Object: {
      auto* object = static_cast<ObjectNode*>(node);
      std::destroy_n(object->members, object->places);
      std::free(static_cast<void*>(object->members));
      delete object->index;
      delete object;
      return;
    }
    case Tag::Builder:
      delete static_cast<BuilderNode*>(node);
      return;
    case Tag::Compiled: {
      auto* file = static_cast<FileNode*>(node);
      if (std::atomic_ref(file->uses).fetch_sub(1, std::memory_order_acq_rel) == 1) delete file;
      return;
    }
    default:
      return;
  }
}

}  // namespace Json
