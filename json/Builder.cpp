#include "json/Builder.h"

#include "json/Nodes.h"

namespace Json {
namespace {

BuilderNode& NodeOf(const Builder& builder) {
  return *static_cast<BuilderNode*>(Node::Of(builder));
}

Value MakePlace(Value held) {
  auto* node = new BuilderNode;
  node->held = std::move(held);
  return Node::Make(Node::Tag::Builder, node);
}

}  // namespace

Builder::Builder(Value held) : Value(MakePlace(std::move(held))) {}

template <class Key>
Builder Builder::GetPlace(Key key) const {
  Builder place;
  const Value item = Item(key);
  if (Node::TagOf(item) == Node::Tag::Builder) {
    static_cast<Value&>(place) = item;
  } else {
    NodeOf(place).held = item;
    SetItem(key, place);
  }
  return place;
}
template Builder Builder::GetPlace(std::string_view key) const;
template Builder Builder::GetPlace(int32_t index) const;

void Builder::Set(std::string_view key, const Value& item) const {
  if (!IsObject()) NodeOf(*this).held = Object();
  SetItem(key, item);
}

void Builder::Set(int32_t index, const Value& item) const {
  if (!IsArray()) NodeOf(*this).held = Array();
  SetItem(index, item);
}

Builder::Place& Builder::Place::operator=(const Value& item) {
  if (_index) {
    _parent.Set(*_index, item);
  } else {
    _parent.Set(_key, item);
  }
  return *this;
}

Builder::Place::operator Builder() const {
  return _index ? _parent.Get(*_index) : _parent.Get(_key);
}

// Called on the way to something deeper. A builder that is still empty becomes the object or array that the
// path needs. Existing content is never dropped.
Builder Builder::Place::Reach() const {
  if (_parent.IsNull()) NodeOf(_parent).held = _index ? Array() : Object();
  return *this;
}

}  // namespace Json
