#pragma once

#include "game/combat/rules/Modifier.h"
#include "game/combat/sim/CombatSimHelpers.h"

// Which status effects an ability wants to remove, take over or change.
class EffectChoice {
 public:
  StatusEffectTagOptions ModifierTag = StatusEffectTagOptions::Buff;
  ModifierKindOptions ModifierKind = ModifierKindOptions::All;
  bool SpecifyModType = false;
  ModifierTypeName ModifierType;  // only if it is specified
  HeroStat ModifierStat = HeroStat::None;

  static void Describe(Type<EffectChoice>& type);

 protected:
  CombatSimHelpers::EffectFilter Filter(bool forRemoval, bool forCopy) const;
  // What is wrong with the type and with the stat, each followed by the ending; or nothing.
  std::string ValidateType(std::string_view ending) const;
  std::string ValidateStat(std::string_view ending) const;
};
