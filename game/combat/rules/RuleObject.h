#pragma once

#include "game/cellar/Fields.h"
#include "game/cellar/RuleEnums.h"

class StatusEffectDetailsData;

// Abilities, modifiers, requirements and lifecycles. Each is built from a record whose "Type" names its
// class. It is shared by everything that needs it, and never changes afterwards.
template <class T>
using RuleList = std::vector<std::shared_ptr<const T>>;

template <class T>
concept RuleObject = std::same_as<decltype(T::Type), std::string>;

// How the game reads rules: it accepts everything that can be read. If it has the details, they provide the
// icons and names that the records of status effects leave out.
class RuleReading final : public Json::Reading {
 public:
  explicit RuleReading(const StatusEffectDetailsData* details = nullptr) : _details(details) {}
  void Problem(const std::string&) override {}
  bool Converts(const char*) override { return true; }

  static const StatusEffectDetailsData* DetailsOf(const Json::Reading& reading) {
    const auto* rules = dynamic_cast<const RuleReading*>(&reading);
    return rules ? rules->_details : nullptr;
  }

 private:
  const StatusEffectDetailsData* _details;
};

template <class T>
std::string DescribeSetting(const T& setting) {
  if constexpr (Json::NamedEnum<T>) {
    return NameOrNumber(setting);
  } else if constexpr (std::is_arithmetic_v<T>) {
    return Json::Value(setting).Text();
  } else if constexpr (requires { setting.number; }) {
    return DescribeSetting(setting.number);
  } else {
    return std::string(setting);
  }
}

// For example, "EnemyAOE(Alive)".
std::string DescribeSetting(const auto& setting, const auto& detail) {
  return DescribeSetting(setting) + "(" + DescribeSetting(detail) + ")";
}

// The description of a rule: its type and its settings. The caller has opened a bold tag for the type.
std::string DescribeRule(const std::string& type, const auto&... settings) {
  return type + "</b>: " + (... + (DescribeSetting(settings) + " "));
}

// What is wrong with the children of a modifier or a requirement.
std::string ValidateChildren(const auto& rule) {
  const auto isInvalid = [](const auto& child) { return !child->IsValid(true); };
  std::string text;
  if (std::ranges::any_of(rule.Requirements, isInvalid)) text += "• A child requirement is not valid.";
  if (std::ranges::any_of(rule.Modifiers, isInvalid)) text += "• A child modifier is not valid.";
  return text;
}

// Reports a problem and returns null if no kind of T has this name.
template <RuleObject T>
const Json::TypeInfo* FindKind(std::string_view name, Json::Reading& reading) {
  const Json::TypeInfo* type = Json::TypeInfo::Find(name);
  if (type && type->Is(Json::TypeInfo::Of<T>())) return type;
  reading.Problem("\"" + std::string(name) + "\" is no " + Json::TypeInfo::Of<T>().Name());
  return nullptr;
}

// Reports a problem and returns null if "Type" names no kind of T.
template <RuleObject T>
std::shared_ptr<T> LoadRule(const Json::Value& record, Json::Reading& reading) {
  const Json::TypeInfo* type = FindKind<T>(record["Type"].View(), reading);
  if (!type) return nullptr;
  void* made = type->Create();
  std::shared_ptr<T> rule(static_cast<T*>(type->Upcast(made, Json::TypeInfo::Of<T>())));
  type->Read(made, record, reading);
  if constexpr (requires { &T::OnLoad; }) rule->OnLoad(record, RuleReading::DetailsOf(reading));
  return rule;
}

// For code that has to add something to a shared rule.
template <RuleObject T>
std::shared_ptr<T> CopyRule(const T& original) {
  const Json::TypeInfo* type = Json::TypeInfo::Find(original.Type);
  void* made = type->Create();
  std::shared_ptr<T> copy(static_cast<T*>(type->Upcast(made, Json::TypeInfo::Of<T>())));
  Json::Copying copying;
  type->Copy(made, dynamic_cast<const void*>(&original), copying);
  return copy;
}

template <RuleObject T>
struct Json::FieldOf<std::shared_ptr<const T>> : Json::PlainField<std::shared_ptr<const T>> {
  static void Read(std::shared_ptr<const T>& field, const Value& value, Reading& reading) {
    field = LoadRule<T>(value, reading);
  }
  static Value Write(const std::shared_ptr<const T>& field) {
    return field ? TypeInfo::Find(field->Type)->Write(dynamic_cast<const void*>(field.get())) : Value();
  }
};

// A list skips the records that cannot be read.
template <RuleObject T>
struct Json::FieldOf<std::vector<std::shared_ptr<const T>>> : Json::PlainField<RuleList<T>> {
  static void Read(RuleList<T>& field, const Value& value, Reading& reading) {
    field.clear();
    if (!value.IsArray() && !value.IsNull()) reading.Converts("a list is expected");
    int32_t place = 0;
    for (const Value& record : value.Elements()) {
      reading.Enter(std::to_string(place++));
      if (std::shared_ptr<const T> rule = LoadRule<T>(record, reading)) field.push_back(std::move(rule));
      reading.Leave();
    }
  }
  static Value Write(const RuleList<T>& field) {
    Value list = Value::Array();
    for (const std::shared_ptr<const T>& rule : field) {
      list.Append(TypeInfo::Find(rule->Type)->Write(dynamic_cast<const void*>(rule.get())));
    }
    return list;
  }
};
