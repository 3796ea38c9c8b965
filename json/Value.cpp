#include "json/Compiled.h"
#include "json/Text.h"

namespace Json {
namespace {

constexpr int64_t lowestInt = std::numeric_limits<int32_t>::min();
constexpr int64_t highestInt = std::numeric_limits<int32_t>::max();
constexpr int64_t lowestLong = std::numeric_limits<int64_t>::min();
constexpr int64_t highestLong = std::numeric_limits<int64_t>::max();

// Shares nothing with the value, not even its texts.
Value Copy(const Value& value, Arena& arena) {
  switch (value.Type()) {
    case ValueType::String:
      return arena.MakeText(value.View());
    case ValueType::Data:
      return arena.MakeText(*value.AsData(), Node::Tag::Data);
    case ValueType::Array: {
      std::vector<Value> items;
      items.reserve(value.Size());
      ForEachElement(value, [&](const Value& item) { items.push_back(Copy(item, arena)); });
      return arena.MakeArray(items);
    }
    case ValueType::Object: {
      std::vector<ObjectMember> members;
      members.reserve(value.Size());
      ForEachMember(value, [&](std::string_view key, const Value& item) {
        members.push_back({arena.MakeText(key), Copy(item, arena)});
      });
      return arena.MakeObject(members);
    }
    case ValueType::Boolean:
      return value.AsBoolean();
    case ValueType::Int:
      return value.AsInt();
    case ValueType::Long:
      return value.AsLong();
    case ValueType::Float:
      return value.AsFloat();
    case ValueType::Null:
      break;
  }
  return {};
}

}  // namespace

int32_t ToInt(double number) {
  return std::isnan(number) ? 0 : static_cast<int32_t>(std::clamp<double>(number, lowestInt, highestInt));
}

int64_t ToLong(double number) {
  if (std::isnan(number)) return 0;
  if (number >= 0x1p63) return highestLong;
  if (number <= -0x1p63) return lowestLong;
  return static_cast<int64_t>(number);
}

const Value Factory::Null{};

Value::Value(std::string_view text) : Value(Block::MakeBytes(Tag::String, text)) {}

Value Value::Data(std::string_view bytes) {
  return Block::MakeBytes(Tag::Data, bytes);
}

Value Value::Array(std::initializer_list<Value> items) {
  auto* node = Container::Make<ArrayNode>();
  Value array(Tag::Array, node);
  if (items.size()) node->Grow(static_cast<uint32_t>(items.size()));
  for (const Value& item : items) node->Append(item);
  return array;
}

Value Value::Object(std::initializer_list<Member> members) {
  auto* node = Container::Make<ObjectNode>();
  Value object(Tag::Object, node);
  for (const Member& member : members) node->Set(member.key, member.value);
  return object;
}

ValueType Value::ShownType() const {
  const Value& held = Held(*this);
  return held._tag == Tag::Compiled ? CompiledView(held).Type() : static_cast<ValueType>(held._tag);
}

bool Value::AsBoolean() const {
  const Value& held = Held(*this);
  switch (held._tag) {
    case Tag::Boolean:
      return held._boolean;
    case Tag::Int:
      return held._int != 0;
    case Tag::Long:
      return held._long != 0;
    case Tag::Float:
      return held._float != 0;
    case Tag::Compiled:
      return CompiledView(held).AsBoolean();
    default:
      return held.Size() > 0;
  }
}

int32_t Value::AsInt() const {
  const Value& held = Held(*this);
  switch (held._tag) {
    case Tag::Boolean:
      return held._boolean;
    case Tag::Int:
      return held._int;
    case Tag::Long:
      return static_cast<int32_t>(held._long);
    case Tag::Float:
      return ToInt(held._float);
    case Tag::String:
      return static_cast<int32_t>(ParseInteger(held.Bytes(), lowestInt, highestInt).value_or(0));
    case Tag::Compiled:
      return CompiledView(held).AsInt();
    default:
      return 0;
  }
}

int64_t Value::AsLong() const {
  const Value& held = Held(*this);
  switch (held._tag) {
    case Tag::Long:
      return held._long;
    case Tag::Float:
      return ToLong(held._float);
    case Tag::String:
      return ParseInteger(held.Bytes(), lowestLong, highestLong).value_or(0);
    case Tag::Compiled:
      return CompiledView(held).AsLong();
    default:
      return held.AsInt();
  }
}

float Value::AsFloat() const {
  const Value& held = Held(*this);
  switch (held._tag) {
    case Tag::Long:
      return static_cast<float>(held._long);
    case Tag::Float:
      return held._float;
    case Tag::String:
      return ParseFloat(held.Bytes()).value_or(0);
    case Tag::Compiled:
      return CompiledView(held).AsFloat();
    default:
      return static_cast<float>(held.AsInt());
  }
}

std::optional<std::string> Value::AsString() const {
  const Value& held = Held(*this);
  switch (held._tag) {
    case Tag::Boolean:
      return held._boolean ? "true" : "false";
    case Tag::Int:
      return std::to_string(held._int);
    case Tag::Long:
      return std::to_string(held._long);
    case Tag::Float:
      return FormatFloat(held._float);
    case Tag::String:
      return std::string(held.Bytes());
    case Tag::Compiled:
      return CompiledView(held).AsString();
    default:
      return std::nullopt;
  }
}

std::optional<std::string_view> Value::AsData() const {
  if (!IsData()) return std::nullopt;
  const Value& held = Held(*this);
  return held._tag == Tag::Compiled ? CompiledView(held).Data() : held.Bytes();
}

std::string Value::Text() const {
  return AsString().value_or("");
}

std::string_view Value::ShownView() const {
  const Value& held = Held(*this);
  if (held._tag == Tag::String) return held.Bytes();
  return held._tag == Tag::Compiled ? CompiledView(held).Text() : std::string_view();
}

Value Value::Part(uint32_t position) const {
  if (position == 0) return {};
  Value part(*this);
  part._offset = position;
  return part;
}

Value Value::Item(int32_t index) const {
  if (ArrayNode* array = ArrayOf(*this)) return array->At(index);
  const Value& held = Held(*this);
  return held._tag == Tag::Compiled ? held.Part(CompiledView(held).Element(index)) : Value();
}

Value Value::Item(std::string_view key) const {
  const Value& held = Held(*this);
  if (held._tag == Tag::Compiled) return held.Part(CompiledView(held).Find(key));
  ObjectNode* object = ObjectOf(held);
  const uint32_t place = object ? object->Find(key) : ObjectNode::none;
  return place == ObjectNode::none ? Value() : object->members[place].value;
}

bool Value::Has(std::string_view key) const {
  const Value& held = Held(*this);
  if (held._tag == Tag::Compiled) return CompiledView(held).Find(key) != 0;
  ObjectNode* object = ObjectOf(held);
  return object && object->Find(key) != ObjectNode::none;
}

void Value::SetItem(int32_t index, Value value) const {
  if (ArrayNode* array = ArrayOf(*this)) array->At(index) = std::move(value);
}

void Value::SetItem(std::string_view key, Value value) const {
  if (ObjectNode* object = ObjectOf(*this)) object->Set(key, std::move(value));
}

int32_t Value::Size() const {
  const Value& held = Held(*this);
  switch (held._tag) {
    case Tag::String:
      return Utf16Length(held.Bytes());
    case Tag::Data:
      return static_cast<int32_t>(held.Bytes().size());
    case Tag::Array:
      return static_cast<int32_t>(static_cast<ArrayNode*>(held._node)->size);
    case Tag::Object:
      return static_cast<int32_t>(static_cast<ObjectNode*>(held._node)->Count());
    case Tag::Compiled:
      return CompiledView(held).Size();
    default:
      return 0;
  }
}

bool Value::IsEmpty() const {
  const Value& held = Held(*this);
  return held._tag == Tag::Null || (held._tag >= Tag::String && held.Size() == 0);
}

std::vector<std::string> Value::MemberNames() const {
  std::vector<std::string> names;
  names.reserve(IsObject() ? Size() : 0);
  for (const auto& [key, value] : Members()) names.emplace_back(key);
  return names;
}

void Value::Append(Value value) const {
  if (ArrayNode* array = ArrayOf(*this)) array->Append(std::move(value));
}

Value Value::Remove(int32_t index) const {
  ArrayNode* array = ArrayOf(*this);
  if (!array || index < 0 || static_cast<uint32_t>(index) >= array->size) return {};
  std::rotate(array->items + index, array->items + index + 1, array->items + array->size);
  Value removed = std::move(array->items[--array->size]);
  return removed;
}

Value Value::Remove(std::string_view key) const {
  ObjectNode* object = ObjectOf(*this);
  return object ? object->Remove(key) : Value();
}

bool Value::Is(const Value& other) const {
  return _tag == other._tag && _offset == other._offset && (_tag == Tag::Null || _long == other._long);
}

ElementRange::ElementRange(const Value& array)
    : _array(Held(array)), _size(_array.IsArray() ? _array.Size() : 0) {}

Value ElementRange::Iterator::operator*() const {
  if (array->_tag == Value::Tag::Compiled) return array->Part(CompiledView(*array).Element(index));
  const auto* node = static_cast<const ArrayNode*>(array->_node);
  return static_cast<uint32_t>(index) < node->size ? node->items[index] : Value();
}

MemberRange::MemberRange(const Value& object) : _object(Held(object)) {}

Member MemberRange::At(int32_t place) const {
  if (_object._tag == Value::Tag::Compiled) {
    const CompiledView view(_object);
    return {view.Key(place), _object.Part(view.Member(place))};
  }
  const ObjectMember& member = static_cast<const ObjectNode*>(_object._node)->members[place];
  return {member.key.View(), member.value};
}

int32_t MemberRange::Next(int32_t place) const {
  if (!_object.IsObject()) return -1;
  if (_object._tag == Value::Tag::Compiled) return place < _object.Size() ? place : -1;
  return static_cast<int32_t>(static_cast<const ObjectNode*>(_object._node)->NextUsed(place));
}

Value Factory::CreateArray(const std::vector<Value>& items) {
  Value array = Value::Array();
  for (const Value& item : items) array.Append(item);
  return array;
}

Value Factory::CreateObject(const std::vector<std::pair<std::string, Value>>& members) {
  Value object = Value::Object();
  for (const auto& [key, value] : members) object.SetItem(key, value);
  return object;
}

Value Factory::Clone(const Value& value) {
  Arena arena(256);  // most copies are small and live long
  return Copy(value, arena);
}

}  // namespace Json
