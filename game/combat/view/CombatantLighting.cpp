#include "game/combat/view/CombatantLighting.h"

#include "engine/objects/References.h"

static const Json::Registered<CombatantLighting> registered;

void CombatantLighting::Describe(Type<CombatantLighting>& type) {
  type.Base<Component>();
  JSON_FIELDS(CombatantLighting, lights);
}
