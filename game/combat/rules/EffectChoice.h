#pragma once

#include "game/combat/rules/Modifier.h"
#include "game/combat/sim/CombatSimHelpers.h"

// Which status effects an ability removes, takes over or changes.
class EffectChoice {
 public:
  StatusEffectTagOptions ModifierTag = StatusEffectTagOptions::Buff;
  ModifierKindOptions ModifierKind = ModifierKindOptions::All;
  bool SpecifyModType = false;
  ModifierTypeName ModifierType;  // used only with SpecifyModType
  HeroStat ModifierStat = HeroStat::None;

  static void Describe(Type<EffectChoice>& type);

 protected:
  CombatSimHelpers::EffectFilter Filter(bool forRemoval, bool forCopy) const;
  // Returns what is wrong with the type or the stat, followed by `ending`; empty if nothing is.
  std::string ValidateType(std::string_view ending) const;
  std::string ValidateStat(std::string_view ending) const;
};
