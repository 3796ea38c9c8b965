#pragma once

#include "game/cellar/HeroStat.h"
#include "game/combat/rules/CombatAbility.h"

// Hurts its targets, and settles the deaths that follow.
class DamageCombatAbility final : public CombatAbility {
 public:
  static constexpr std::string_view TypeID = "DamageCombatAbility";

  AtLeast<1, float> StatValue;
  StatScoringType ScoringType = StatScoringType::None;
  // AtkMod deals physical damage, HP a share of the target's health, everything else special damage.
  // Percentages refer to this stat of the actor.
  HeroStat StatModifier = HeroStat::None;
  bool BypassShields = false;

  std::string GetDescription() const override;

  static void Describe(::Type<DamageCombatAbility>& type);

 private:
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override;
  std::string OnValidate() const override;
  bool GetBypassShieldValue(MoveExecutionInfo& execInfo) const;
  void SettleDeaths(const CombatantList& targets, MoveExecutionInfo& execInfo, int32_t preDeathDepth,
                    AbilityHistoryList& results) const;
  ExecutionHistory Strike(CombatantInstance& target, const Strength& strength, float attackerStat,
                          MoveExecutionInfo& execInfo) const;
};
