#pragma once

#include "game/data/records/Prototype.h"

// What gear is made of.
class MaterialPrototype : public Prototype {
 public:
  TextId Name;
  TextId Description;
  SpriteId Icon;
  AtLeast<1> MaxRank;

  static void Describe(Type<MaterialPrototype>& type);
};
