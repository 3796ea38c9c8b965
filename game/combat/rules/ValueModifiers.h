#pragma once

#include "game/combat/rules/Modifier.h"

// Modifiers that add to a number of moves and abilities. What their children of the same kind add counts
// with them.

// To the percentage by which an ability moves turn meters.
class TurnMeterValueModifier final : public Modifier {
 public:
  StatScoringType ScoringType = StatScoringType::None;
  float Value = 0;

  using Modifier::GetValue;
  float GetValue(MoveExecutionInfo& execInfo) const;  // percentages of children are of this one's own number
  std::string GetDescription() const override { return DescribeRule(Type, ScoringType, Value); }

  static void Describe(::Type<TurnMeterValueModifier>& type);

 private:
  std::string OnValidate() const override;
};

// To the chance that an ability runs at all. The ability takes the plain value, without children.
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

// To the cooldowns of whoever bears it, whatever the type of the move, or to that of the move it belongs to.
class MaxCooldownModifier final : public Modifier {
 public:
  int32_t AdjustmentValue = 0;
  AbilityMoveType AbilityType = AbilityMoveType::Basic;  // for the icon and the texts
  AdjustmentActionType AdjustmentAction = AdjustmentActionType::None;

  std::string_view GetSubType() const override { return Json::NameOf(AbilityType); }
  float GetValue() const override { return static_cast<float>(AdjustmentValue); }
  int32_t GetAdjustmentValue(MoveExecutionInfo& execInfo) const;
  std::string GetDescription() const override {
    return DescribeRule(Type, AbilityType, AdjustmentAction, AdjustmentValue);
  }

  static void Describe(::Type<MaxCooldownModifier>& type);
};

// To the ticks of what an ability applies.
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
