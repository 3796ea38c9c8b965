#pragma once

#include "game/data/records/Prototype.h"

// A material for gear.
class MaterialPrototype : public Prototype {
 public:
  TextId Name;
  TextId Description;
  SpriteId Icon;
  AtLeast<1> MaxRank;

  static void Describe(Type<MaterialPrototype>& type);
};
