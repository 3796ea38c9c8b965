#include "json/Compiled.h"

#include <atomic>
#include <mutex>

namespace Json {
namespace {

uint32_t Hash(std::string_view key) {
  return static_cast<uint32_t>(std::hash<std::string_view>()(key));
}

// Handles can be moved as bytes, because nothing refers to their addresses.
template <class T>
void MoveBytes(T* to, const T* from, size_t count) {
  if (count) std::memcpy(static_cast<void*>(to), from, count * sizeof(T));
}

template <class N, class Item>
void FreeItems(N& node, Item* items) {
  if (static_cast<void*>(items) != &node + 1) std::free(static_cast<void*>(items));
}

template <class N, class Item>
void Enlarge(N& node, Item*& items, uint32_t least) {
  const uint32_t capacity = std::max({least, node.capacity * 2, uint32_t{4}});
  auto* larger = static_cast<Item*>(std::malloc(capacity * sizeof(Item)));
  if (!larger) throw std::bad_alloc();
  MoveBytes(larger, items, node.size);
  FreeItems(node, items);
  items = larger;
  node.capacity = capacity;
}

class SpareBlocks {
 public:
  static SpareBlocks& Instance() {
    static SpareBlocks& spare = *new SpareBlocks;  // values may outlive everything else
    return spare;
  }

  void* Take() {
    const std::lock_guard lock(_mutex);
    return _count > 0 ? _blocks[--_count] : nullptr;
  }

  bool Keep(void* block) {
    const std::lock_guard lock(_mutex);
    if (_count == _blocks.size()) return false;
    _blocks[_count++] = block;
    return true;
  }

 private:
  std::mutex _mutex;
  size_t _count = 0;
#ifdef __SANITIZE_ADDRESS__
  std::array<void*, 0> _blocks;  // so that the sanitizer sees use after free
#else
  std::array<void*, 128> _blocks;
#endif
};

}  // namespace

Block* Block::Make(size_t size) {
  if (size > std::numeric_limits<uint32_t>::max() - sizeof(Block))
    throw std::length_error("A text is too long");
  void* memory = size == usualSize ? SpareBlocks::Instance().Take() : nullptr;
  if (!memory) memory = std::malloc(sizeof(Block) + size);
  if (!memory) throw std::bad_alloc();
  Block* block = new (memory) Block;
  block->size = static_cast<uint32_t>(size);
  return block;
}

void Block::Free(Block* block) {
  if (block->size != usualSize || !SpareBlocks::Instance().Keep(block)) std::free(block);
}

Value Block::MakeBytes(Tag tag, std::string_view bytes) {
  Block* block = Make(sizeof(uint32_t) + bytes.size());
  const auto length = static_cast<uint32_t>(bytes.size());
  char* place = reinterpret_cast<char*>(block + 1);
  std::memcpy(place, &length, sizeof length);
  if (length) std::memcpy(place + sizeof length, bytes.data(), length);
  return Node::Make(tag, block, sizeof(Block));
}

void Container::FreeMemory() {
  if (home == 0) return std::free(this);
  Release(Tag::String, reinterpret_cast<Block*>(reinterpret_cast<char*>(this) - home));
}

void ArrayNode::Grow(uint32_t least) {
  Enlarge(*this, items, least);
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
  if (size > small) {
    if (!index) MakeIndex();
    const uint32_t hash = Hash(key);
    uint32_t place = index->heads[hash & (index->heads.size() - 1)];
    while (place != none && (index->links[place].hash != hash || members[place].key.View() != key)) {
      place = index->links[place].next;
    }
    return place;
  }
  for (uint32_t place = 0; place < size; ++place) {
    if (members[place].key.IsString() && members[place].key.View() == key) return place;
  }
  return none;
}

void ObjectNode::Set(Value key, Value value) {
  uint32_t place = Find(key.View());
  if (place != none) {
    members[place].value = std::move(value);
    return;
  }
  if (lastFreed != none) {
    place = lastFreed;
    lastFreed = static_cast<uint32_t>(members[place].value.AsInt());
    --freed;
  } else {
    if (size == capacity) Grow();
    place = size++;
    new (members + place) ObjectMember();
  }
  members[place] = {std::move(key), std::move(value)};
  if (index) Link(place);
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
  while (place < size && members[place].key.IsNull()) ++place;
  return place < size ? place : none;
}

// Whether a name is repeated. In large objects, the parser only suspects this, mostly without reason.
bool ObjectNode::HasRepeated() const {
  // Each is a name's hash and, counted from 1, its place among the members; 0 is free.
  std::vector<uint64_t> places(std::bit_ceil(size * size_t{2}));
  for (uint32_t place = 0; place < size; ++place) {
    const std::string_view name = members[place].key.View();
    const uint32_t hash = Hash(name);
    size_t at = hash;
    for (uint64_t other; (other = places[at & (places.size() - 1)]); ++at) {
      if (other >> 32 == hash && members[static_cast<uint32_t>(other) - 1].key.View() == name) return true;
    }
    places[at & (places.size() - 1)] = uint64_t{hash} << 32 | (place + 1);
  }
  return false;
}

void ObjectNode::UniteRepeated() {
  if (!HasRepeated()) return;
  uint32_t seen = 0;
  for (uint32_t all = std::exchange(size, 0); seen < all; ++seen) {
    ObjectMember member = std::move(members[seen]);
    Set(std::move(member.key), std::move(member.value));
  }
}

void ObjectNode::Grow() {
  Enlarge(*this, members, size + 1);
  delete index;  // it is made for the capacity
  index = nullptr;
}

void ObjectNode::MakeIndex() {
  index = new ObjectIndex;
  index->heads.assign(std::bit_ceil(capacity), none);
  index->links.resize(capacity);
  for (uint32_t place = NextUsed(0); place != none; place = NextUsed(place + 1)) Link(place);
}

void ObjectNode::Link(uint32_t place) {
  const uint32_t hash = Hash(members[place].key.View());
  uint32_t& head = index->heads[hash & (index->heads.size() - 1)];
  index->links[place] = {hash, head};
  head = place;
}

// While its handles are not counted yet, a block has more uses than it could ever get.
constexpr uint32_t uncounted = 1u << 31;

void Arena::Settle() {
  if (!_block) return;
  _block->uses -= uncounted - std::exchange(_handles, 0);
  if (_block->uses == 0) Block::Free(_block);
}

void Arena::NextBlock(size_t least) {
  const size_t size = std::max<size_t>(least, std::min<size_t>(_expectedSize + 64, Block::usualSize));
  _expectedSize = 4 * size;
  Block* block = Block::Make(size);
  if (_block) ForgetRecent();
  Settle();
  _block = block;
  _block->uses = uncounted;
  _free = reinterpret_cast<char*>(block + 1);
  _end = _free + size;
}

Value Arena::MakeText(std::string_view text, Node::Tag tag) {
  char* place = PlaceText(text.size());
  if (!text.empty()) std::memcpy(place, text.data(), text.size());
  return FinishText(text.size(), tag);
}

template <class N, class Item>
N* Arena::MakeContainer(Item* N::*place, std::span<Item> items) {
  const size_t size = sizeof(N) + items.size_bytes();
  if (static_cast<size_t>(_end - _free) < size + alignof(N)) NextBlock(size + alignof(N));
  char* memory = reinterpret_cast<char*>((reinterpret_cast<uintptr_t>(_free) + alignof(N) - 1) & -alignof(N));
  _free = memory + size;
  ++_handles;
  N* node = new (memory) N;
  node->size = node->capacity = static_cast<uint32_t>(items.size());
  node->home = static_cast<uint32_t>(memory - reinterpret_cast<char*>(_block));
  node->*place = reinterpret_cast<Item*>(node + 1);
  MoveBytes(node->*place, items.data(), items.size());
  std::uninitialized_default_construct(items.begin(), items.end());
  return node;
}

Value Arena::MakeArray(std::span<Value> items) {
  return Node::Make(Node::Tag::Array, MakeContainer(&ArrayNode::items, items));
}

Value Arena::MakeObject(std::span<ObjectMember> members) {
  return Node::Make(Node::Tag::Object, MakeContainer(&ObjectNode::members, members));
}

void Node::RetainFile(Node* node) {
  std::atomic_ref(node->uses).fetch_add(1, std::memory_order_relaxed);
}

void Node::Free(Tag tag, Node* node) {
  switch (tag) {
    case Tag::String:
    case Tag::Data:
      return Block::Free(static_cast<Block*>(node));
    case Tag::Array: {
      auto* array = static_cast<ArrayNode*>(node);
      std::destroy_n(array->items, array->size);
      FreeItems(*array, array->items);
      return array->FreeMemory();
    }
    case Tag::Object: {
      auto* object = static_cast<ObjectNode*>(node);
      std::destroy_n(object->members, object->size);
      FreeItems(*object, object->members);
      delete object->index;
      return object->FreeMemory();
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
