#include "game/combat/rules/Lifecycle.h"

#include "game/combat/sim/CombatSimHelpers.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<Lifecycle> registered;
static const Json::Registered<TickLifecycle> registeredTick;
static const Json::Registered<OwnerLifecycle> registeredOwner;

void Lifecycle::Describe(::Type<Lifecycle>& type) {
  JSON_FIELDS(Lifecycle, Type);
}

// If combatants give themselves an effect that still loses a tick in this turn, it gets one more tick.
LifecycleInstance Lifecycle::Begin(const MoveExecutionInfo& execInfo, CombatantInstance& target) const {
  LifecycleInstance instance =
      GenerateInstance(CombatSimHelpers::GetLifecycleOwner(*this, execInfo.actor, &target));
  const auto* ticking = dynamic_cast<const TickLifecycle*>(this);
  if (ticking && &target == execInfo.actor && ticking->ExecutionType >= execInfo.executionType) {
    instance.currentTicks = AddPoints(instance.currentTicks, 1);
  }
  return instance;
}

std::shared_ptr<const Lifecycle> LifecycleFactory::Load(const Json::Value& record, Json::Reading& reading) {
  const std::string_view name = record["Type"].View();
  if (name == "TickLifecycle" || name == "OwnerLifecycle") return LoadRule<Lifecycle>(record, reading);
  if (!name.empty() && name != "Lifecycle") reading.Problem("\"" + std::string(name) + "\" is no Lifecycle");
  const auto lifecycle = std::make_shared<Lifecycle>();
  lifecycle->Type = name;
  return lifecycle;
}

Json::Value Json::FieldOf<std::shared_ptr<const Lifecycle>>::Write(
    const std::shared_ptr<const Lifecycle>& field) {
  const TypeInfo* type = field ? TypeInfo::Find(field->Type) : nullptr;
  return type ? type->Write(dynamic_cast<const void*>(field.get())) : Value();
}

void TickLifecycle::Describe(::Type<TickLifecycle>& type) {
  type.Base<Lifecycle>();
  JSON_FIELDS(TickLifecycle, Ticks, ExecutionType, InstigatorType);
}

void TickLifecycle::Update(MoveExecutionType event, LifecycleInstance& instance,
                           const MoveExecutionInfo& execInfo) const {
  if (event != ExecutionType || instance.currentTicks <= 0) return;
  if (CombatUtils::CheckForValidMoveInstigator(execInfo, InstigatorType)) --instance.currentTicks;
}

std::string TickLifecycle::Validate() const {
  return Ticks < 0 ? "• The number of Ticks must be greater or equal to zero." : "";
}

std::string TickLifecycle::GetDescription() const {
  return DescribeRule(Type, Ticks, ExecutionType);
}

void OwnerLifecycle::Describe(::Type<OwnerLifecycle>& type) {
  type.Base<Lifecycle>();
  JSON_FIELDS(OwnerLifecycle, Owner);
}

bool OwnerLifecycle::Alive(const LifecycleInstance& instance) const {
  return instance.owner && !instance.owner->IsFullyDead();
}

std::string OwnerLifecycle::GetDescription() const {
  return DescribeRule(Type, Owner);
}
