#pragma once

#include "game/combat/rules/CombatAbility.h"

// Moves its targets closer to their next turn, or away from it.
class ModifyTurnMeterAbility final : public CombatAbility {
 public:
  static constexpr std::string_view TypeID = "ModifyTurnMeterAbility";

  JSON_MEMBER_ENUM(ModifyOperationType, Addition, Substraction, Set);

  int32_t Value = 0;  // a percentage of a full meter
  ModifyOperationType Operation = ModifyOperationType::Addition;

  bool TargetsEverybody() const override { return true; }
  std::string GetDescription() const override;

  static void Describe(::Type<ModifyTurnMeterAbility>& type);

 private:
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override;
  std::string OnValidate() const override;
};

// Changes how long its targets have to wait for their moves.
class AdjustCooldownAbility final : public CombatAbility {
 public:
  static constexpr std::string_view TypeID = "AdjustCooldownAbility";

  int32_t AdjustmentValue = 0;
  ::MoveId MoveId;  // if empty, all moves of AbilityType
  AbilityMoveType AbilityType = AbilityMoveType::Basic;
  AdjustmentActionType AdjustmentAction = AdjustmentActionType::None;

  std::string GetDescription() const override;

  static void Describe(::Type<AdjustCooldownAbility>& type);

 private:
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override;
  std::string OnValidate() const override;
};
