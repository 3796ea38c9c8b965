#pragma once

#include "game/data/records/Fields.h"

// Abilities, modifiers, requirements and lifecycles: each is built from a record whose "Type" names its
// class, is shared by everybody who needs it, and never changes after that.
template <class T>
using RuleList = std::vector<std::shared_ptr<const T>>;

template <class T>
concept RuleObject = std::same_as<decltype(T::Type), std::string>;

// How a rule describes itself: its type, for which the reader opens a bold tag, then its settings.
template <class... Settings>
std::string DescribeRule(const std::string& type, const Settings&... settings) {
  const auto word = []<class S>(const S& setting) -> std::string {
    if constexpr (Json::NamedEnum<S>) {
      return std::string(Json::NameOf(setting));
    } else if constexpr (std::is_arithmetic_v<S>) {
      return Json::Value(setting).Text();
    } else {
      return setting;
    }
  };
  return type + "</b>: " + (... + (word(settings) + " "));
}

// Null, and a problem, if "Type" names no kind of T.
template <RuleObject T>
std::shared_ptr<const T> LoadRule(const Json::Value& record, Json::Reading& reading) {
  const std::string_view name = record["Type"].View();
  const Json::TypeInfo* type = Json::TypeInfo::Find(name);
  if (!type || !type->Is(Json::TypeInfo::Of<T>())) {
    reading.Problem("\"" + std::string(name) + "\" is no " + Json::TypeInfo::Of<T>().Name());
    return nullptr;
  }
  void* made = type->Create();
  std::shared_ptr<T> rule(static_cast<T*>(type->Upcast(made, Json::TypeInfo::Of<T>())));
  type->Read(made, record, reading);
  return rule;
}

// For whoever has to add something to a rule.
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

// A list keeps only what it understands.
template <RuleObject T>
struct Json::FieldOf<std::vector<std::shared_ptr<const T>>> : Json::PlainField<RuleList<T>> {
  static void Read(RuleList<T>& field, const Value& value, Reading& reading) {
    field.clear();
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
