#pragma once

#include "game/data/records/Prototype.h"

// What heroes have in common; bonds grow from it.
class SynergyPrototype : public Prototype {
 public:
  TextId Name;
  bool Unique = false;

  static void Describe(Type<SynergyPrototype>& type);
};
