#pragma once

#include "game/cellar/Fields.h"

class ProtoDBManager;

// A design record: built from the database when it is first looked up, then shared by all and never changed.
// A class of records says in its Describe what they hold, and registers itself; its name without "Prototype"
// is its category in the database.
class Prototype {
 public:
  virtual ~Prototype() = default;

  std::string ProtoID;  // in lower case

  // For what a record cannot do without: the text must name a member.
  template <Json::NamedEnum T>
  static T AsEnum(const Json::Value& value) {
    const Json::EnumTable& table = EnumTableOf(T());
    if (const std::optional<int32_t> member = table.Read(value.View())) return static_cast<T>(*member);
    throw std::invalid_argument("\"" + value.Text() + "\" names no " + std::string(table.Name()));
  }

  static void Describe(Type<Prototype>&) {}

 protected:
  friend class ProtoDBManager;
  // Runs once the fields are read: works out what the record needs besides them.
  virtual void OnSetup(const Json::Value& /*data*/, const ProtoDBManager& /*protoDB*/) {}
};
