#include "json/Type.h"

#include <cxxabi.h>

#include "json/DerivedTypes.h"

namespace Json {
namespace {

// Static objects fill this before main, so it must be created with the first of them.
std::unordered_map<std::string, const TypeInfo& (*)()>& Registry() {
  static std::unordered_map<std::string, const TypeInfo& (*)()> registry;
  return registry;
}

bool Has(ParseObjectFlag flags, ParseObjectFlag anyOf) {
  return static_cast<int32_t>(flags) & static_cast<int32_t>(anyOf);
}

}  // namespace

MemberTags& MemberTags::Parsable(std::string_view key) {
  _parsable = true;
  _key = key;
  return *this;
}

MemberTags& MemberTags::NonParsable() {
  _nonParsable = true;
  return *this;
}

MemberTags& MemberTags::NonPublic() {
  _public = false;
  return *this;
}

bool MemberTags::TakesPart(ParseObjectFlag flags) const {
  if (_nonParsable || !Has(flags, _public ? ParseObjectFlag::Public : ParseObjectFlag::NonPublic))
    return false;
  if (_inherited && Has(flags, ParseObjectFlag::InstanceOnly)) return false;
  return _parsable || !Has(flags, ParseObjectFlag::OnlyTagged);
}

std::string ClassName(const std::type_info& id) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> name(
      abi::__cxa_demangle(id.name(), nullptr, nullptr, &status), &std::free);
  std::string text = status == 0 ? name.get() : id.name();
  constexpr std::string_view local = "(anonymous namespace)::";
  for (size_t at; (at = text.find(local)) != text.npos;) text.erase(at, local.size());
  return text;
}

Registration::Registration(const std::type_info& id, const TypeInfo& (*info)()) {
  Registry().emplace(ClassName(id), info);
}

const TypeInfo* TypeInfo::Find(std::string_view name) {
  const auto found = Registry().find(std::string(name));
  return found == Registry().end() ? nullptr : &found->second();
}

std::vector<const TypeInfo*> DerivedTypes(const TypeInfo& base) {
  std::vector<const TypeInfo*> kinds;
  for (const auto& [name, info] : Registry()) {
    if (info().Is(base)) kinds.push_back(&info());
  }
  std::ranges::sort(kinds, {}, &TypeInfo::Name);
  return kinds;
}

TypeInfo::TypeInfo(const std::type_info& id, void* (*create)())
    : _name(ClassName(id)), _id(&id), _create(create) {}

void TypeInfo::AddBase(const TypeInfo& base, uint32_t offset) {
  _bases.push_back({&base, offset});
  for (Field field : base._fields) {
    field.offset += offset;
    AddField(field)._inherited = true;
  }
  for (Property property : base._properties) {
    property.offset += offset;
    AddProperty(std::move(property))._inherited = true;
  }
  for (Operation operation : base._operations) {
    operation.offset += offset;
    AddOperation(operation);
  }
}

MemberTags& TypeInfo::AddField(const Field& field) {
  return _fields.emplace_back(field).tags;
}
MemberTags& TypeInfo::AddProperty(Property property) {
  return _properties.emplace_back(std::move(property)).tags;
}
void TypeInfo::AddOperation(const Operation& operation) {
  _operations.push_back(operation);
}

void TypeInfo::SortOperations() {
  std::ranges::reverse(_operations);  // a class's own operations replace those of its bases
  std::ranges::stable_sort(_operations, {}, &Operation::name);
  const auto repeated = std::ranges::unique(_operations, {}, &Operation::name);
  _operations.erase(repeated.begin(), repeated.end());
}

const Field* TypeInfo::FindField(std::string_view name) const {
  const auto found = std::ranges::find(_fields.rbegin(), _fields.rend(), name, &Field::name);
  return found == _fields.rend() ? nullptr : &*found;
}

const Operation* TypeInfo::FindOperation(std::string_view name) const {
  const auto found = std::ranges::lower_bound(_operations, name, {}, &Operation::name);
  return found == _operations.end() || found->name != name ? nullptr : &*found;
}

bool TypeInfo::Is(const TypeInfo& other) const {
  return *_id == *other._id ||
         std::ranges::any_of(_bases, [&other](const Base& base) { return base.type->Is(other); });
}

void* TypeInfo::Upcast(void* object, const TypeInfo& base) const {
  if (*_id == *base._id) return object;
  for (const Base& own : _bases) {
    if (void* part = own.type->Upcast(static_cast<char*>(object) + own.offset, base)) return part;
  }
  return nullptr;
}

void TypeInfo::Read(void* object, const Value& members, Reading& reading) const {
  if (reading.Restores()) return Restore(object, members, reading);
  for (const auto [name, value] : members.Members()) {
    const Field* field = FindField(name);
    reading.Enter(name);
    if (field) {
      field->kind->read(field->In(object), value, reading);
    } else {
      reading.Problem(_name + " has no field \"" + std::string(name) + "\"");
    }
    reading.Leave();
  }
  if (!reading.ReadsDefaults()) return;
  for (const Field& field : _fields) {
    if (members.Has(field.name)) continue;
    reading.Enter(field.name);
    field.kind->read(field.In(object), field.kind->write(field.In(object), allFields), reading);
    reading.Leave();
  }
}

// Either of Fields and Properties is enough for both to be filled.
void TypeInfo::Restore(void* object, const Value& members, Reading& reading) const {
  const ParseObjectFlag flags = *reading.Restores();
  if (!Has(flags, ParseObjectFlag::Fields | ParseObjectFlag::Properties)) return;
  const auto valueOf = [&](const auto& member) {
    return member.tags.TakesPart(flags) ? members[member.tags.KeyOr(member.name)] : Value();
  };
  for (const Field& field : _fields) {
    const Value value = valueOf(field);
    if (!value.IsNull()) field.kind->read(field.In(object), value, reading);
  }
  for (const Property& property : _properties) {
    const Value value = valueOf(property);
    if (value.IsNull()) continue;
    if (property.set) {
      property.set(static_cast<char*>(object) + property.offset, value, reading);
    } else {
      reading.Problem(_name + " cannot set \"" + std::string(property.name) + "\"");
    }
  }
}

Value TypeInfo::Write(const void* object, ParseObjectFlag flags) const {
  const Value members = Value::Object();
  std::unordered_set<std::string_view> ownKeys;  // which may replace those of a base
  const auto put = [&](const auto& member, Value value) {
    const std::string_view key = member.tags.KeyOr(member.name);
    if (!member.tags._inherited && !ownKeys.insert(key).second) {
      throw std::invalid_argument(_name + " has \"" + std::string(key) + "\" twice");
    }
    members.SetItem(key, std::move(value));
  };
  for (const Field& field : _fields) {
    if (!Has(flags, ParseObjectFlag::Fields) || !field.tags.TakesPart(flags)) continue;
    put(field, field.kind->write(field.In(object), flags));
  }
  for (const Property& property : _properties) {
    if (!Has(flags, ParseObjectFlag::Properties) || !property.tags.TakesPart(flags)) continue;
    put(property, property.get(static_cast<const char*>(object) + property.offset, flags));
  }
  return members;
}

void TypeInfo::Copy(void* to, const void* from, Copying& copying) const {
  for (const Field& field : _fields) field.kind->copy(field.In(to), field.In(from), copying);
}

void FieldOf<bool>::Read(bool& field, const Value& value, Reading& reading) {
  if (value.IsBoolean() || reading.Converts("true or false is expected")) field = value.AsBoolean();
}

void FieldOf<int32_t>::Read(int32_t& field, const Value& value, Reading& reading) {
  if (value.IsInt() || reading.Converts("a whole number is expected")) field = value.AsInt();
}

void FieldOf<int64_t>::Read(int64_t& field, const Value& value, Reading& reading) {
  if (value.IsInt() || value.IsLong() || reading.Converts("a whole number is expected"))
    field = value.AsLong();
}

void FieldOf<float>::Read(float& field, const Value& value, Reading& reading) {
  if ((value.IsNumber() && !value.IsBoolean()) || reading.Converts("a number is expected"))
    field = value.AsFloat();
}

void FieldOf<std::string>::Read(std::string& field, const Value& value, Reading& reading) {
  if (value.IsString() || reading.Converts("a text is expected")) field = value.Text();
}

}  // namespace Json
