#pragma once

#include "game/combat/rules/CombatAbility.h"

class MoveInstance;
struct CombatantModifierPair;

class AbilityFactory {
 public:
  // Null if "Type" names no ability that can appear in a record. `details` is for the modifiers that the
  // ability applies.
  static std::shared_ptr<const CombatAbility> LoadAbility(const Json::Value& record,
                                                          const StatusEffectDetailsData* details = nullptr);

  // When an effect moves to another combatant, histories show it as if such an ability had applied it there.
  static std::shared_ptr<const CombatAbility> GenerateAbility(const Modifier& modifier);
  static std::shared_ptr<const CombatAbility> GenerateAbility(const MoveInstance& move);
  static AbilityHistory GenerateAbilityHistory(const CombatantModifierPair& effect,
                                               AbilityExecutionResultType result,
                                               const CombatantInstance& target);
};
