#include "game/combat/rules/ValueModifiers.h"

#include "engine/base/Tracked.h"
#include "game/combat/sim/CombatUtils.h"

static const Json::Registered<TurnMeterValueModifier> registeredTurnMeterValue;
static const Json::Registered<ExecutionChanceModifier> registeredExecutionChance;
static const Json::Registered<MaxCooldownModifier> registeredMaxCooldown;
static const Json::Registered<TickLifecycleModifier> registeredTickLifecycle;

static std::string ComplainIfZero(bool isZero) {
  return isZero ? "• The Value field cannot be zero.\n" : "";
}

template <class Kind>
static float ValueWithChildren(const Kind& modifier, MoveExecutionInfo& execInfo) {
  float value = modifier.Value;
  for (const auto& child : modifier.Modifiers) {
    const auto* added = dynamic_cast<const Kind*>(child.get());
    if (!added || !added->CanApply(execInfo)) continue;
    value += CombatUtils::GetCalculatedScore(added->ScoringType, added->GetValue(execInfo), modifier.Value);
  }
  return value;
}

void TurnMeterValueModifier::Describe(::Type<TurnMeterValueModifier>& type) {
  type.Base<Modifier>();
  JSON_FIELDS(TurnMeterValueModifier, ScoringType, Value);
}

float TurnMeterValueModifier::GetValue(MoveExecutionInfo& execInfo) const {
  return ValueWithChildren(*this, execInfo);
}

std::string TurnMeterValueModifier::OnValidate() const {
  return ComplainIfZero(Value == 0);
}

void ExecutionChanceModifier::Describe(::Type<ExecutionChanceModifier>& type) {
  type.Base<Modifier>();
  JSON_FIELDS(ExecutionChanceModifier, ScoringType, Value);
}

float ExecutionChanceModifier::GetValue(MoveExecutionInfo& execInfo) const {
  return ValueWithChildren(*this, execInfo);
}

std::string ExecutionChanceModifier::OnValidate() const {
  return ComplainIfZero(Value == 0);
}

void MaxCooldownModifier::Describe(::Type<MaxCooldownModifier>& type) {
  type.Base<Modifier>();
  JSON_FIELDS(MaxCooldownModifier, AdjustmentValue, AbilityType, AdjustmentAction);
}

int32_t MaxCooldownModifier::GetAdjustmentValue(MoveExecutionInfo& execInfo) const {
  int32_t value = Signed(AdjustmentValue, AdjustmentAction);
  for (const auto& child : Modifiers) {
    // Check the requirements of every child, and check them first: they may use the battle's random numbers.
    if (!child->CanApply(execInfo) || !IsExactly<MaxCooldownModifier>(*child)) continue;
    value = AddPoints(value, static_cast<const MaxCooldownModifier&>(*child).GetAdjustmentValue(execInfo));
  }
  return value;
}

void TickLifecycleModifier::Describe(::Type<TickLifecycleModifier>& type) {
  type.Base<Modifier>();
  JSON_FIELDS(TickLifecycleModifier, AdjustmentValue, AdjustmentAction);
}

int32_t TickLifecycleModifier::GetAdjustmentValue(MoveExecutionInfo& execInfo) const {
  int32_t value = Signed(AdjustmentValue, AdjustmentAction);
  for (const auto& child : Modifiers) {
    const auto* added = dynamic_cast<const TickLifecycleModifier*>(child.get());
    if (added && added->CanApply(execInfo)) value = AddPoints(value, added->GetAdjustmentValue(execInfo));
  }
  return value;
}

std::string TickLifecycleModifier::OnValidate() const {
  return ComplainIfZero(AdjustmentValue == 0);
}
