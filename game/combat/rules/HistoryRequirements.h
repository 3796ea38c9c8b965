#pragma once

#include "game/cellar/HeroStat.h"
#include "game/combat/rules/HistoryFilter.h"
#include "game/combat/rules/TargetRequirement.h"

// Requirements about what has happened to the combatants.
class HistoryRequirement : public TargetRequirement, public HistoryFilter {
 public:
  BattleWords::CharactersAffectedType MinCombatantsToPass = BattleWords::CharactersAffectedType::None;

  static void Describe(::Type<HistoryRequirement>& type);

 protected:
  std::string DescribeWith(const std::string& wanted) const;

 private:
  bool IsMetByAll(const CombatantList& combatants, const MoveExecutionInfo& execInfo) const final;
};

// About abilities that affected them in this turn.
class AffectedByAbilityRequirement final : public HistoryRequirement {
 public:
  AbilityTypeName AbilityType;

  std::string GetDescription() const override { return DescribeWith(AbilityType); }

  static void Describe(::Type<AffectedByAbilityRequirement>& type);

 private:
  bool IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo& execInfo) const override;
  std::string OnValidate() const override;
};

// About effects that somebody applied to them. The classes differ in the effects that they look for.
class AffectedByApplyRequirement : public HistoryRequirement {
 public:
  static void Describe(::Type<AffectedByApplyRequirement>& type) { type.Base<HistoryRequirement>(); }

 protected:
  virtual bool Suits(const AbilityHistory& ability, const CombatantInstance& combatant) const = 0;

 private:
  bool IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo& execInfo) const final;
};

class AffectedByApplyModifierRequirement final : public AffectedByApplyRequirement {
 public:
  ModifierTypeName ModifierType;

  std::string GetDescription() const override { return DescribeWith(ModifierType); }

  static void Describe(::Type<AffectedByApplyModifierRequirement>& type);

 private:
  bool Suits(const AbilityHistory& ability, const CombatantInstance& combatant) const override;
  std::string OnValidate() const override;
};

class AffectedByApplyStatModifierRequirement : public AffectedByApplyRequirement {
 public:
  HeroStat Stat = HeroStat::None;

  std::string GetDescription() const override { return DescribeWith(DescribeSetting(Stat)); }

  static void Describe(::Type<AffectedByApplyStatModifierRequirement>& type);

 protected:
  bool Suits(const AbilityHistory& ability, const CombatantInstance& combatant) const override;
};

class AffectedByModifierAndTagRequirement final : public AffectedByApplyStatModifierRequirement {
 public:
  StatusEffectTagType Tag = StatusEffectTagType::Buff;

  std::string GetDescription() const override;

  static void Describe(::Type<AffectedByModifierAndTagRequirement>& type);

 private:
  bool Suits(const AbilityHistory& ability, const CombatantInstance& combatant) const override;
};

// Looks for both modifiers and moves.
class AffectedByApplyTagRequirement final : public AffectedByApplyRequirement {
 public:
  StatusEffectTagType Tag = StatusEffectTagType::Buff;

  std::string GetDescription() const override { return DescribeWith(DescribeSetting(Tag)); }

  static void Describe(::Type<AffectedByApplyTagRequirement>& type);

 private:
  bool Suits(const AbilityHistory& ability, const CombatantInstance& combatant) const override;
};
