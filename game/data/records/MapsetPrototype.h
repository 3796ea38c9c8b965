#pragma once

#include "game/data/records/Prototype.h"

class MapPrototype;

// The two maps of one chapter, one for each difficulty.
class MapsetPrototype : public Prototype {
 public:
  Lower<Id<MapPrototype>> NormalMapId;
  Lower<Id<MapPrototype>> HardMapId;

  static void Describe(Type<MapsetPrototype>& type);
};
