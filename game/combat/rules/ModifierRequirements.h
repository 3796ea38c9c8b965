#pragma once

#include "game/cellar/HeroStat.h"
#include "game/combat/rules/Modifier.h"
#include "game/combat/rules/TargetRequirement.h"

// Counts the combatants' modifiers of one type, if they show an icon.
class ModifierTypeRequirement : public CountingRequirement {
 public:
  ModifierTypeName ModifierType;
  HeroStat Stat = HeroStat::None;  // which stat a "StatModifier" has to change

  std::string GetDescription() const override;

  static void Describe(::Type<ModifierTypeRequirement>& type);

 protected:
  virtual bool Counts(const Modifier& modifier) const;

 private:
  std::ptrdiff_t Count(const CombatantInstance& combatant) const final;
  std::string OnValidate() const final;
};

// Only some of the combatants need to have the modifiers.
class ModifierTypeCombatantsRequirement final : public ModifierTypeRequirement {
 public:
  BattleWords::CharactersAffectedType MinCombatantsToPass = BattleWords::CharactersAffectedType::None;

  std::string GetDescription() const override;

  static void Describe(::Type<ModifierTypeCombatantsRequirement>& type);

 private:
  bool IsMetByAll(const CombatantList& combatants, const MoveExecutionInfo& execInfo) const override;
};

class ModifierAndTagRequirement final : public ModifierTypeRequirement {
 public:
  StatusEffectTagType Tag = StatusEffectTagType::Buff;

  std::string GetDescription() const override;

  static void Describe(::Type<ModifierAndTagRequirement>& type);

 private:
  bool Counts(const Modifier& modifier) const override;
};
