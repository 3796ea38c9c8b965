#pragma once

#include "game/combat/rules/CombatAbility.h"

class MoveInstance;
struct CombatantModifierPair;

class AbilityFactory {
 public:
  // Null if "Type" names no ability that a record may hold. The details are for the modifiers that it
  // applies.
  static std::shared_ptr<const CombatAbility> LoadAbility(const Json::Value& record,
                                                          const StatusEffectDetailsData* details = nullptr);

  // Histories tell of an effect that changes hands as if such an ability had put it on its new bearer.
  static std::shared_ptr<const CombatAbility> GenerateAbility(const Modifier& modifier);
  static std::shared_ptr<const CombatAbility> GenerateAbility(const MoveInstance& move);
  static AbilityHistory GenerateAbilityHistory(const CombatantModifierPair& effect,
                                               AbilityExecutionResultType result,
                                               const CombatantInstance& target);
};
