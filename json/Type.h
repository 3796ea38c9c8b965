#pragma once

#include "json/Enum.h"
#include "json/OrderedMap.h"
#include "json/Value.h"

// A class lists the members that others may use, in one place. Layouts, scenes, messages by name, look-up by
// class name and the conversion to and from JSON all use this list.
//
//   void InboxCell::Describe(Type<InboxCell>& type) {
//     type.Base<Component>();
//     type.Field("title", &InboxCell::title);
//     type.Operation("OnClicked", &InboxCell::OnClicked);
//   }
//   static const Json::Registered<InboxCell> registered;  // in InboxCell.cpp: found by its name
namespace Json {

template <class T>
class Type;
class TypeInfo;

// Which members are included when a whole object is converted, as json/Reflection.h does.
enum class ParseObjectFlag : int32_t {
  None = 0,
  Public = 1,
  NonPublic = 2,
  Fields = 4,
  Properties = 8,
  InstanceOnly = 16,  // nothing of a base class
  OnlyTagged = 32,    // only what is Parsable
  PublicFields = Public | Fields,
  PublicProperties = Public | Properties,
  AllPublic = Public | Fields | Properties,
};
constexpr ParseObjectFlag operator|(ParseObjectFlag a, ParseObjectFlag b) {
  return static_cast<ParseObjectFlag>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr ParseObjectFlag allFields = ParseObjectFlag::PublicFields | ParseObjectFlag::NonPublic;

// Options of a member for that conversion: type.Field("name", &Hero::name).Parsable("id").
class MemberTags {
 public:
  MemberTags& Parsable(std::string_view key = {});  // under that key, if one is given
  MemberTags& NonParsable();
  MemberTags& NonPublic();

 private:
  friend class TypeInfo;
  std::string_view KeyOr(std::string_view name) const { return _key.empty() ? name : _key; }
  bool TakesPart(ParseObjectFlag flags) const;

  std::string_view _key;
  bool _parsable = false;
  bool _nonParsable = false;
  bool _public = true;
  bool _inherited = false;
};

// Gets the errors while fields are read from JSON. Classes that resolve references derive from it.
class Reading {
 public:
  virtual ~Reading() = default;
  virtual void Problem(const std::string& text) = 0;
  // A value is of another kind than the field. If this returns true, it is converted as well as possible.
  virtual bool Converts(const char* expected) {
    Problem(expected);
    return false;
  }
  // Set if the value was made by converting a whole object, with these flags. Then null and unknown members
  // leave the object unchanged, records inside it are created anew, and an enum may be a number.
  virtual std::optional<ParseObjectFlag> Restores() const { return std::nullopt; }
  // Says which member or element is being read, until Leave.
  virtual void Enter(std::string_view) {}
  virtual void Leave() {}
  // A text refers to something that is elsewhere, such as a sprite.
  virtual void Names(std::string_view /*what*/, const std::string& /*name*/) {}
  // Whether members that are missing from the value are read as well, with their defaults. Those may also be
  // wrong.
  virtual bool ReadsDefaults() const { return false; }
};

// Base class for copying live objects. It knows where references inside the object lead in the copy.
class Copying {
 public:
  virtual ~Copying() = default;
};

// How the fields of one C++ type are read, written and copied.
struct Kind {
  void (*read)(void* field, const Value& value, Reading& reading);
  Value (*write)(const void* field, ParseObjectFlag flags);
  void (*copy)(void* to, const void* from, Copying& copying);
};

// To allow fields of another type, specialize this with static Read, Write and Copy.
template <class T>
struct FieldOf;
template <class T>
concept KnownToFields = requires {
  sizeof(FieldOf<T>);
};

// Write takes the flags if its field may contain records.
template <class T>
Value WriteField(const T& field, ParseObjectFlag flags) {
  if constexpr (requires { FieldOf<T>::Write(field, flags); }) {
    return FieldOf<T>::Write(field, flags);
  } else {
    return FieldOf<T>::Write(field);
  }
}

template <class T>
const Kind& KindOf() {
  static_assert(KnownToFields<T>,
                "No field can be of this type yet. Is engine/objects/References.h included for a Ref, or "
                "game/cellar/Fields.h for an id or a range? A record needs a Describe.");
  static constexpr Kind kind{
      [](void* field, const Value& value, Reading& reading) {
        FieldOf<T>::Read(*static_cast<T*>(field), value, reading);
      },
      [](const void* field, ParseObjectFlag flags) {
        return WriteField(*static_cast<const T*>(field), flags);
      },
      [](void* to, const void* from, Copying& copying) {
        FieldOf<T>::Copy(*static_cast<T*>(to), *static_cast<const T*>(from), copying);
      },
  };
  return kind;
}

struct Field {
  std::string_view name;
  uint32_t offset;
  const Kind* kind;
  MemberTags tags;

  void* In(void* object) const { return static_cast<char*>(object) + offset; }
  const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

// A value with a getter, and maybe a setter. Only the conversion of whole objects uses it.
struct Property {
  std::string_view name;
  uint32_t offset;  // of the declaring class in the object
  std::function<Value(const void* object, ParseObjectFlag flags)> get;
  std::function<void(void* object, const Value& value, Reading& reading)> set;
  MemberTags tags;
};

struct Operation {
  std::string_view name;
  uint32_t offset;  // of the declaring class in the object
  bool takesArgument;
  void (*call)(const Operation& operation, void* object, const std::any& argument);
  alignas(void*) char method[2 * sizeof(void*)];

  void Call(void* object, const std::any& argument) const {
    call(*this, static_cast<char*>(object) + offset, argument);
  }
};

class TypeInfo {
 public:
  template <class T>
  static const TypeInfo& Of();
  // The registered class of that name, or null.
  static const TypeInfo* Find(std::string_view name);

  const std::string& Name() const { return _name; }
  const std::type_info& Id() const { return *_id; }
  const std::vector<Field>& Fields() const { return _fields; }  // a base's fields first
  const Field* FindField(std::string_view name) const;
  const Operation* FindOperation(std::string_view name) const;

  // Whether this is the other class or one that derives from it.
  bool Is(const TypeInfo& other) const;
  // Makes an object of the class; null for an abstract one.
  void* Create() const { return _create ? _create() : nullptr; }
  // The base's part of an object of this class, or null if it is no base.
  void* Upcast(void* object, const TypeInfo& base) const;

  void Read(void* object, const Value& members, Reading& reading) const;
  // Throws std::invalid_argument if two members of one class have the same key.
  Value Write(const void* object, ParseObjectFlag flags = allFields) const;
  void Copy(void* to, const void* from, Copying& copying) const;

 private:
  template <class T>
  friend class Type;
  struct Base {
    const TypeInfo* type;
    uint32_t offset;
  };

  TypeInfo(const std::type_info& id, void* (*create)());
  void AddBase(const TypeInfo& base, uint32_t offset);
  MemberTags& AddField(const Field& field);
  MemberTags& AddProperty(Property property);
  void AddOperation(const Operation& operation);
  void SortOperations();
  void Restore(void* object, const Value& members, Reading& reading) const;

  std::string _name;
  const std::type_info* _id;
  void* (*_create)();
  std::vector<Base> _bases;
  std::vector<Field> _fields;
  std::vector<Property> _properties;
  std::vector<Operation> _operations;  // sorted by name; a class's own replace those of its bases
};

// The readable name of a class, as logs and look-ups use it.
std::string ClassName(const std::type_info& id);

// Converts the argument of a message to the type that the operation takes; throws std::bad_any_cast.
template <class T>
struct ArgumentOf {
  static T From(const std::any& argument) {
    if (const T* exact = std::any_cast<T>(&argument)) return *exact;
    if constexpr (requires(T field, Value value, Reading & reading) {
                    FieldOf<T>::Read(field, value, reading);
                  }) {
      if (const Value* value = std::any_cast<Value>(&argument)) {
        struct Strict : Reading {
          void Problem(const std::string&) override { throw std::bad_any_cast(); }
        } strict;
        T field{};
        FieldOf<T>::Read(field, *value, strict);
        return field;
      }
    }
    throw std::bad_any_cast();
  }
};

template <>
struct ArgumentOf<std::any> {
  static const std::any& From(const std::any& argument) { return argument; }
};

template <class T>
class Type {
 public:
  template <class B>
  void Base() {
    _info.AddBase(TypeInfo::Of<B>(), OffsetOf<B>());
  }

  template <class F, class O>
  MemberTags& Field(const char* name, F O::*member) {
    return _info.AddField({name, OffsetOf(member), &KindOf<F>()});
  }

  // One element of an array, with its own name.
  template <class F, size_t N, class O>
  MemberTags& Field(const char* name, std::array<F, N> O::*member, size_t element) {
    return _info.AddField(
        {name, static_cast<uint32_t>(OffsetOf(member) + element * sizeof(F)), &KindOf<F>()});
  }

  template <class R, class O, class A = R>
  MemberTags& Property(const char* name, R (O::*get)() const, void (O::*set)(A) = nullptr) {
    Json::Property property{name, OffsetOf<O>()};
    property.get = [get](const void* object, ParseObjectFlag flags) {
      return WriteField((static_cast<const O*>(object)->*get)(), flags);
    };
    if (set) {
      property.set = [set](void* object, const Value& value, Reading& reading) {
        std::decay_t<A> given{};
        FieldOf<std::decay_t<A>>::Read(given, value, reading);
        (static_cast<O*>(object)->*set)(std::move(given));
      };
    }
    return _info.AddProperty(std::move(property));
  }

  template <class R, class O, class... A>
  void Operation(const char* name, R (O::*method)(A...)) {
    Add<O, R (O::*)(A...), A...>(name, method);
  }
  template <class R, class O, class... A>
  void Operation(const char* name, R (O::*method)(A...) const) {
    Add<O, R (O::*)(A...) const, A...>(name, method);
  }

 private:
  friend class TypeInfo;
  explicit Type(TypeInfo& info) : _info(info) {}

  static void* Make() {
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) return new T;
    return nullptr;
  }

  template <class B>
  static uint32_t OffsetOf() {
    T* fake = reinterpret_cast<T*>(uintptr_t{4096});
    return static_cast<uint32_t>(reinterpret_cast<uintptr_t>(static_cast<B*>(fake)) - 4096);
  }

  template <class F, class O>
  static uint32_t OffsetOf(F O::*member) {
    const char* fake = reinterpret_cast<const char*>(uintptr_t{4096});
    const auto* place = reinterpret_cast<const char*>(&(reinterpret_cast<const O*>(fake)->*member));
    return static_cast<uint32_t>(place - fake) + OffsetOf<O>();
  }

  template <class O, class M, class... A>
  void Add(const char* name, M method) {
    static_assert(sizeof...(A) <= 1, "An operation takes one argument or none");
    Json::Operation operation{name, OffsetOf<O>(), sizeof...(A) != 0, &Call<O, M, A...>, {}};
    static_assert(sizeof method == sizeof operation.method);
    std::memcpy(operation.method, &method, sizeof method);
    _info.AddOperation(operation);
  }

  template <class O, class M, class... A>
  static void Call(const Json::Operation& operation, void* object,
                   [[maybe_unused]] const std::any& argument) {
    M method;
    std::memcpy(&method, operation.method, sizeof method);
    (static_cast<O*>(object)->*method)(ArgumentOf<std::decay_t<A>>::From(argument)...);
  }

  TypeInfo& _info;
};

template <class T>
const TypeInfo& TypeInfo::Of() {
  static const TypeInfo info = [] {
    TypeInfo made(typeid(T), &Type<T>::Make);
    Type<T> type(made);
    T::Describe(type);
    made.SortOperations();
    return made;
  }();
  return info;
}

// Lets others find a class by its name. Put one static object into the class's .cpp.
class Registration {
 protected:
  Registration(const std::type_info& id, const TypeInfo& (*info)());
};

template <class T>
class Registered : Registration {
 public:
  Registered() : Registration(typeid(T), &TypeInfo::Of<T>) {}
};

// An object of the registered class of that name; null if there is none that derives from Base.
template <class Base>
std::unique_ptr<Base> Create(std::string_view name) {
  const TypeInfo* type = TypeInfo::Find(name);
  void* made = type && type->Is(TypeInfo::Of<Base>()) ? type->Create() : nullptr;
  return std::unique_ptr<Base>(made ? static_cast<Base*>(type->Upcast(made, TypeInfo::Of<Base>())) : nullptr);
}

// --- the types of fields that json/ itself supports

template <class T>
struct PlainField {
  static void Copy(T& to, const T& from, Copying&) { to = from; }
};

template <>
struct FieldOf<bool> : PlainField<bool> {
  static void Read(bool& field, const Value& value, Reading& reading);
  static Value Write(bool field) { return field; }
};
template <>
struct FieldOf<int32_t> : PlainField<int32_t> {
  static void Read(int32_t& field, const Value& value, Reading& reading);
  static Value Write(int32_t field) { return field; }
};
template <>
struct FieldOf<int64_t> : PlainField<int64_t> {
  static void Read(int64_t& field, const Value& value, Reading& reading);
  static Value Write(int64_t field) { return field; }
};
template <>
struct FieldOf<float> : PlainField<float> {
  static void Read(float& field, const Value& value, Reading& reading);
  static Value Write(float field) { return field; }
};
template <>
struct FieldOf<std::string> : PlainField<std::string> {
  static void Read(std::string& field, const Value& value, Reading& reading);
  static Value Write(const std::string& field) { return field; }
};
template <>
struct FieldOf<Value> : PlainField<Value> {
  static void Read(Value& field, const Value& value, Reading&) { field = value; }
  static Value Write(const Value& field) { return field; }
};

// Enums are read and written by the names of their members.
template <NamedEnum T>
struct FieldOf<T> : PlainField<T> {
  static void Read(T& field, const Value& value, Reading& reading) {
    std::optional<int32_t> read = EnumTableOf(T()).Read(value.View());
    if (!read && !value.IsString() && reading.Restores()) read = value.AsInt();
    if (!read) return reading.Problem(EnumTableOf(T()).Expected());
    field = static_cast<T>(*read);
  }
  static Value Write(T field) { return NameOf(field); }
};

template <class T>
struct FieldOf<std::optional<T>> {
  static void Read(std::optional<T>& field, const Value& value, Reading& reading) {
    field.reset();
    if (!value.IsNull()) FieldOf<T>::Read(field.emplace(), value, reading);
  }
  static Value Write(const std::optional<T>& field, ParseObjectFlag flags = allFields) {
    return field ? WriteField(*field, flags) : Value();
  }
  static void Copy(std::optional<T>& to, const std::optional<T>& from, Copying& copying) {
    to.reset();
    if (from) FieldOf<T>::Copy(to.emplace(), *from, copying);
  }
};

template <class T>
struct FieldOf<std::vector<T>> {
  static void Read(std::vector<T>& field, const Value& value, Reading& reading) {
    if (!value.IsArray()) {
      if (reading.Converts("a list is expected")) field.clear();
      return;
    }
    field.clear();
    field.resize(value.Size());
    for (int32_t i = 0; i < value.Size(); ++i) {
      reading.Enter(std::to_string(i));
      FieldOf<T>::Read(field[i], value[i], reading);
      reading.Leave();
    }
  }
  static Value Write(const std::vector<T>& field, ParseObjectFlag flags = allFields) {
    Value value = Value::Array();
    for (const T& item : field) value.Append(WriteField(item, flags));
    return value;
  }
  static void Copy(std::vector<T>& to, const std::vector<T>& from, Copying& copying) {
    to.clear();
    to.resize(from.size());
    for (size_t i = 0; i < from.size(); ++i) FieldOf<T>::Copy(to[i], from[i], copying);
  }
};

template <class T>
struct FieldOf<OrderedMap<T>> {
  static void Read(OrderedMap<T>& field, const Value& value, Reading& reading) {
    if (!value.IsObject() && !reading.Converts("an object is expected")) return;
    field.clear();
    for (const auto& [key, item] : value.Members()) {
      reading.Enter(key);
      FieldOf<T>::Read(field[key], item, reading);
      reading.Leave();
    }
  }
  static Value Write(const OrderedMap<T>& field, ParseObjectFlag flags = allFields) {
    Value value = Value::Object();
    for (const auto& [key, item] : field) value.SetItem(key, WriteField(item, flags));
    return value;
  }
  static void Copy(OrderedMap<T>& to, const OrderedMap<T>& from, Copying& copying) {
    to.clear();
    for (const auto& [key, item] : from) FieldOf<T>::Copy(to[key], item, copying);
  }
};

template <class T>
concept Described = requires(Type<T>& type) {
  T::Describe(type);
};

// A small record inside a class: any type with a Describe of its own.
template <Described T>
struct FieldOf<T> {
  static void Read(T& field, const Value& value, Reading& reading) {
    if (!value.IsObject() && !reading.Restores()) return reading.Problem("an object is expected");
    if constexpr (std::is_default_constructible_v<T> && std::is_move_assignable_v<T>) {
      if (reading.Restores()) field = T();
    }
    TypeInfo::Of<T>().Read(&field, value, reading);
  }
  static Value Write(const T& field, ParseObjectFlag flags = allFields) {
    return TypeInfo::Of<T>().Write(&field, flags);
  }
  static void Copy(T& to, const T& from, Copying& copying) { TypeInfo::Of<T>().Copy(&to, &from, copying); }
};

}  // namespace Json

using Json::Type;

// Inside a Describe: adds fields under the names of their members.
//
//   JSON_FIELDS(InboxCell, title, date);
#define JSON_FIELDS(Class, ...) \
  __VA_OPT__(JSON_AGAIN(JSON_AGAIN(JSON_AGAIN(JSON_AGAIN(JSON_FIELD(Class, __VA_ARGS__))))))
#define JSON_FIELD(Class, member, ...) \
  type.Field(#member, &Class::member) __VA_OPT__(; JSON_NEXT_FIELD JSON_NOTHING()()(Class, __VA_ARGS__))
#define JSON_NEXT_FIELD() JSON_FIELD
#define JSON_NOTHING()
#define JSON_AGAIN(...) JSON_AGAIN3(JSON_AGAIN3(JSON_AGAIN3(JSON_AGAIN3(__VA_ARGS__))))
#define JSON_AGAIN3(...) JSON_AGAIN2(JSON_AGAIN2(JSON_AGAIN2(JSON_AGAIN2(__VA_ARGS__))))
#define JSON_AGAIN2(...) __VA_ARGS__
