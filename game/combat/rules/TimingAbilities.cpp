#include "game/combat/rules/TimingAbilities.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/MoveInstance.h"
#include "game/combat/rules/ValueModifiers.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<ModifyTurnMeterAbility> registeredTurnMeter;
static const Json::Registered<AdjustCooldownAbility> registeredCooldown;

// --- turn meters

void ModifyTurnMeterAbility::Describe(::Type<ModifyTurnMeterAbility>& type) {
  type.Base<CombatAbility>();
  type.Field("Percentage", &ModifyTurnMeterAbility::Value);
  JSON_FIELDS(ModifyTurnMeterAbility, Operation);
}

void ModifyTurnMeterAbility::OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                                       AbilityHistoryList& results) const {
  const auto base = static_cast<float>(Value);
  float percentage = base;
  ForEachThatApplies<TurnMeterValueModifier>(moveMods, execInfo, [&](const TurnMeterValueModifier& added) {
    percentage += CombatUtils::GetCalculatedScore(added.ScoringType, added.GetValue(execInfo), base);
  });
  const Borrowed<CombatantList> targets;
  FindNormalTargets(execInfo, *targets);
  Reach(*targets, execInfo, results, [&](CombatantInstance& target) -> ExecutionHistory {
    const float amount = percentage * target.MaxSpeed() / 100;
    switch (Operation) {
      case ModifyOperationType::Addition:
        target.SetSpeed(target.CurrentSpeed() + amount);
        break;
      case ModifyOperationType::Substraction:
        target.SetSpeed(target.CurrentSpeed() - amount);
        break;
      case ModifyOperationType::Set:
        target.SetSpeed(amount);
        break;
      default:
        LoggingManager::LogError("ModifyTurnMeterAbility: Modify operation type not supported (" +
                                 NameOrNumber(Operation) + ")");
    }
    return {AbilityExecutionResultType::Hit, TruncateToPoints(amount)};
  });
}

std::string ModifyTurnMeterAbility::OnValidate() const {
  if (Value >= -100 && Value <= 100) return {};
  return "• The Percentage field value must be between -100 and 100.\n";
}

std::string ModifyTurnMeterAbility::GetDescription() const {
  return DescribeRule(Type, TargetType, Operation, Value);
}

// --- cooldowns

void AdjustCooldownAbility::Describe(::Type<AdjustCooldownAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(AdjustCooldownAbility, AdjustmentValue, MoveId, AbilityType, AdjustmentAction);
}

void AdjustCooldownAbility::OnExecute(const RuleList<Modifier>&, MoveExecutionInfo& execInfo,
                                      AbilityHistoryList& results) const {
  const Borrowed<CombatantList> targets;
  FindTargets(execInfo, *targets);
  std::erase_if(*targets, [](const CombatantInstance* target) { return target->IsDead(); });
  const int32_t change = Signed(AdjustmentValue, AdjustmentAction);
  Reach(*targets, execInfo, results, [&](CombatantInstance& target) -> ExecutionHistory {
    for (const auto& move : target.MoveList()) {
      const MoveModel& data = *move->MoveData();
      const bool chosen = MoveId.empty()
                              ? AbilityType == AbilityMoveType::All || AbilityType == data.AbilityType
                              : MoveId == data.Id;
      if (chosen) move->AdjustCooldown(change);
    }
    return {AbilityExecutionResultType::Hit, change};
  });
}

std::string AdjustCooldownAbility::OnValidate() const {
  std::string text;
  if (AdjustmentValue < 1) text += "• Adjustment Value needs to be non-negative.\n";
  if (AdjustmentAction == AdjustmentActionType::None) text += "• Adjustment Action needs to be defined.\n";
  return text;
}

std::string AdjustCooldownAbility::GetDescription() const {
  const std::string moves = MoveId.empty() ? DescribeSetting(AbilityType) : DescribeSetting(MoveId);
  return DescribeRule(Type, TargetType, moves, AdjustmentAction, AdjustmentValue);
}
