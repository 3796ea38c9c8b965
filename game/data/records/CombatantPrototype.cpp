#include "game/data/records/CombatantPrototype.h"

static const Json::Registered<CombatantPrototype> registered;

void CombatantPrototype::Describe(Type<CombatantPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(CombatantPrototype, CombatantTypeString, PrioritySetProtoID, SpawnEffectSets, Tags, AggroRadius,
              EngagementRadius, ProximityCoefficient, PriorityCoefficient, CollisionGridMagnitude,
              DeathEffect, StrategicFloaterSpriteName);
  type.Field("initiationCRMultiplier", &CombatantPrototype::InitiationCRMultiplier);
  type.Field("targetCRMultiplier", &CombatantPrototype::TargetCRMultiplier);
}
