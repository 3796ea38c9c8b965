#include "game/data/records/SynergyPrototype.h"

static const Json::Registered<SynergyPrototype> registered;

void SynergyPrototype::Describe(Type<SynergyPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(SynergyPrototype, Name, Unique);
}
