#include "game/combat/rules/AbilityFactory.h"

#include "game/combat/rules/AppliedEffectAbilities.h"
#include "game/combat/rules/ApplyModifierAbility.h"
#include "game/combat/sim/CombatantInstance.h"

namespace {

template <class T>
std::shared_ptr<T> StandIn() {
  const auto ability = std::make_shared<T>();
  ability->Type = T::TypeID;
  ability->TargetType = AbilityTargetType::EnemySingle;
  ability->AlwaysHit = true;
  ability->HitChance = ability->ExecutionChance = CombatAbility::MaxHitChance;
  return ability;
}

}  // namespace

std::shared_ptr<const CombatAbility> AbilityFactory::LoadAbility(const Json::Value& record,
                                                                 const StatusEffectDetailsData* details) {
  RuleReading reading(details);
  return LoadRule<CombatAbility>(record, reading);
}

// The result contains only the modifier's type and tag.
std::shared_ptr<const CombatAbility> AbilityFactory::GenerateAbility(const Modifier& modifier) {
  const auto ability = StandIn<ApplyModifierAbility>();
  ability->Modifier = ModifierFactory::LoadModifier(
      Json::Value::Object({{"Type", modifier.Type}, {"Tag", NameOrNumber(modifier.Tag)}}));
  return ability;
}

std::shared_ptr<const CombatAbility> AbilityFactory::GenerateAbility(const MoveInstance& move) {
  const auto ability = StandIn<ApplyMoveCombatAbility>();
  ability->MoveId.assign(move.Id());
  return ability;
}

AbilityHistory AbilityFactory::GenerateAbilityHistory(const CombatantModifierPair& effect,
                                                      AbilityExecutionResultType result,
                                                      const CombatantInstance& target) {
  const std::shared_ptr<const CombatAbility> ability =
      effect.characterModifier ? GenerateAbility(*effect.characterModifier->Modifier)
                               : GenerateAbility(*effect.moveInstance);
  return {.abilityType = ability->Type, .ability = ability, .executionList = {{result, 0, target.Id()}}};
}
