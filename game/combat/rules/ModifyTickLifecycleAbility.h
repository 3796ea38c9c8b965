#pragma once

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/rules/EffectChoice.h"

// Makes all status effects of the chosen kind last longer or end sooner on its targets.
class ModifyTickLifecycleAbility final : public CombatAbility, public EffectChoice {
 public:
  static constexpr std::string_view TypeID = "ModifyTickLifecycleAbility";

  int32_t AdjustmentValue = 0;
  AdjustmentActionType AdjustmentAction = AdjustmentActionType::None;

  std::string GetDescription() const override {
    return DescribeRule(Type, TargetType, AdjustmentAction, AdjustmentValue);
  }

  static void Describe(::Type<ModifyTickLifecycleAbility>& type);

 private:
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override;
  std::string OnValidate() const override;
};
