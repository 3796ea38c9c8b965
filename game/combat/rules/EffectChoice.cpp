#include "game/combat/rules/EffectChoice.h"

void EffectChoice::Describe(Type<EffectChoice>& type) {
  JSON_FIELDS(EffectChoice, ModifierTag, ModifierKind, SpecifyModType, ModifierType, ModifierStat);
}

CombatSimHelpers::EffectFilter EffectChoice::Filter(bool forRemoval, bool forCopy) const {
  const std::string_view type = SpecifyModType ? std::string_view(ModifierType) : std::string_view();
  return {ModifierTag, ModifierKind, type, ModifierStat, forRemoval, forCopy};
}

std::string EffectChoice::ValidateType(std::string_view ending) const {
  if (!SpecifyModType || !ModifierType.empty()) return {};
  return "'Modifier Type' cannot be null if you select 'Specify Modifier Type'." + std::string(ending);
}

std::string EffectChoice::ValidateStat(std::string_view ending) const {
  if (!SpecifyModType || ModifierType != "StatModifier" || ModifierStat != HeroStat::None) return {};
  return "'Modifier Stat' cannot be 'None' if you select 'Specify Modifier Type' and set 'Modifier Type' to "
         "'StatModifier'" +
         std::string(ending);
}
