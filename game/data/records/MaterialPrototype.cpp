#include "game/data/records/MaterialPrototype.h"

static const Json::Registered<MaterialPrototype> registered;

void MaterialPrototype::Describe(Type<MaterialPrototype>& type) {
  type.Base<Prototype>();
  type.Field("NameID", &MaterialPrototype::Name);
  JSON_FIELDS(MaterialPrototype, Description, Icon, MaxRank);
}
