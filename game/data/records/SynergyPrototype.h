#pragma once

#include "game/data/records/Prototype.h"

// Something that heroes have in common. Bonds are based on it.
class SynergyPrototype : public Prototype {
 public:
  TextId Name;
  bool Unique = false;

  static void Describe(Type<SynergyPrototype>& type);
};
