#pragma once

#include "game/data/records/Prototype.h"

// How a character chooses targets, appears in battle and dies.
class CombatantPrototype : public Prototype {
 public:
  std::string CombatantTypeString;
  std::string PrioritySetProtoID;
  std::vector<std::string> SpawnEffectSets;
  std::vector<std::string> Tags;
  AtLeast<0> AggroRadius;
  AtLeast<0> EngagementRadius;
  float ProximityCoefficient = 0;
  float PriorityCoefficient = 0;
  int32_t CollisionGridMagnitude = 0;
  std::string DeathEffect;
  std::string StrategicFloaterSpriteName;
  float InitiationCRMultiplier = 0;
  float TargetCRMultiplier = 0;

  static void Describe(Type<CombatantPrototype>& type);
};
