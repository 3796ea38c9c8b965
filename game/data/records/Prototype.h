#pragma once

#include "game/cellar/Fields.h"

class ProtoDBManager;

// A design record. It is created from the database when it is first looked up; then everybody shares it, and
// nobody changes it. Each class of records lists its fields in Describe and registers itself. Its name
// without "Prototype" is its category in the database.
class Prototype {
 public:
  virtual ~Prototype() = default;

  std::string ProtoID;  // in lower case

  // For required values: throws unless the text names a member of the enum.
  template <Json::NamedEnum T>
  static T AsEnum(const Json::Value& value) {
    const Json::EnumTable& table = EnumTableOf(T());
    if (const std::optional<int32_t> member = table.Read(value.View())) return static_cast<T>(*member);
    throw std::invalid_argument("\"" + value.Text() + "\" names no " + std::string(table.Name()));
  }

  static void Describe(Type<Prototype>&) {}

 protected:
  friend class ProtoDBManager;
  // Runs after the fields have been read, to prepare what the record needs besides them.
  virtual void OnSetup(const Json::Value& /*data*/, const ProtoDBManager& /*protoDB*/) {}
};
