#pragma once

#include "game/combat/rules/Modifier.h"

// Modifiers that add to a number of a move or ability. Their values include children of the same kind.

// Adds to the percentage by which an ability moves turn meters.
class TurnMeterValueModifier final : public Modifier {
 public:
  StatScoringType ScoringType = StatScoringType::None;
  float Value = 0;

  using Modifier::GetValue;
  float GetValue(MoveExecutionInfo& execInfo) const;  // children's percentages refer to this one's own value
  std::string GetDescription() const override { return DescribeRule(Type, ScoringType, Value); }

  static void Describe(::Type<TurnMeterValueModifier>& type);

 private:
  std::string OnValidate() const override;
};

// Adds to the chance that an ability runs at all. The ability uses the plain value, without children.
class ExecutionChanceModifier final : public Modifier {
 public:
  StatScoringType ScoringType = StatScoringType::None;
  float Value = 0;

  using Modifier::GetValue;
  float GetValue(MoveExecutionInfo& execInfo) const;
  std::string GetDescription() const override { return DescribeRule(Type, Value, ScoringType); }

  static void Describe(::Type<ExecutionChanceModifier>& type);

 private:
  std::string OnValidate() const override;
};

// Adds to all cooldowns of the combatant that has it, or to the cooldown of the move that it belongs to.
class MaxCooldownModifier final : public Modifier {
 public:
  int32_t AdjustmentValue = 0;
  AbilityMoveType AbilityType = AbilityMoveType::Basic;  // only for the icon and the texts
  AdjustmentActionType AdjustmentAction = AdjustmentActionType::None;

  std::string_view GetSubType() const override { return Json::NameOf(AbilityType); }
  float GetValue() const override { return static_cast<float>(AdjustmentValue); }
  int32_t GetAdjustmentValue(MoveExecutionInfo& execInfo) const;
  std::string GetDescription() const override {
    return DescribeRule(Type, AbilityType, AdjustmentAction, AdjustmentValue);
  }

  static void Describe(::Type<MaxCooldownModifier>& type);
};

// Adds to the ticks of the effects that an ability applies.
class TickLifecycleModifier final : public Modifier {
 public:
  int32_t AdjustmentValue = 0;
  AdjustmentActionType AdjustmentAction = AdjustmentActionType::None;

  int32_t GetAdjustmentValue(MoveExecutionInfo& execInfo) const;
  std::string GetDescription() const override {
    return DescribeRule(Type, AdjustmentAction, AdjustmentValue);
  }

  static void Describe(::Type<TickLifecycleModifier>& type);

 private:
  std::string OnValidate() const override;
};
