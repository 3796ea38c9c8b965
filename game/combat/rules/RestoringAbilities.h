#pragma once

#include "game/combat/rules/CombatAbility.h"

class HealCombatAbility final : public CombatAbility {
 public:
  static constexpr std::string_view TypeID = "HealCombatAbility";

  AtLeast<1, float> StatValue;
  StatScoringType ScoringType = StatScoringType::None;
  bool Overheals = false;
  HeroStat StatModifier = HeroStat::None;  // HP heals a share of the target's health

  bool TargetsEverybody() const override { return true; }
  std::string GetDescription() const override;

  static void Describe(::Type<HealCombatAbility>& type);

 private:
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override;
  std::string OnValidate() const override;
};

// Revives the dead with a share of their own health.
class ReviveCombatAbility final : public CombatAbility {
 public:
  static constexpr std::string_view TypeID = "ReviveCombatAbility";

  AtLeast<1, float> StatValue;
  StatScoringType ScoringType = StatScoringType::None;
  HeroStat StatModifier = HeroStat::None;

  bool TargetsDead() const override { return true; }
  bool TargetsEverybody() const override { return true; }
  std::string GetDescription() const override;

  static void Describe(::Type<ReviveCombatAbility>& type);

 private:
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override;
  std::string OnValidate() const override;
};

// Shields take damage instead of the health.
class AddShieldAbility final : public CombatAbility {
 public:
  static constexpr std::string_view TypeID = "AddShieldAbility";

  AtLeast<1, float> StatValue;
  StatScoringType ScoringType = StatScoringType::None;

  std::string GetDescription() const override;

  static void Describe(::Type<AddShieldAbility>& type);

 private:
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override;
};
