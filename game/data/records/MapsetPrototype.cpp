#include "game/data/records/MapsetPrototype.h"

static const Json::Registered<MapsetPrototype> registered;

void MapsetPrototype::Describe(Type<MapsetPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(MapsetPrototype, NormalMapId, HardMapId);
}
