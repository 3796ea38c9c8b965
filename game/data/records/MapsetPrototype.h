#pragma once

#include "game/data/records/Prototype.h"

class MapPrototype;

// The two difficulties of one chapter.
class MapsetPrototype : public Prototype {
 public:
  Lower<Id<MapPrototype>> NormalMapId;
  Lower<Id<MapPrototype>> HardMapId;

  static void Describe(Type<MapsetPrototype>& type);
};
