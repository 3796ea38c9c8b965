#pragma once

#include "game/cellar/RuleEnums.h"
#include "game/combat/rules/RuleObject.h"

class CombatantInstance;
struct MoveExecutionInfo;

// The progress of one use of a lifecycle.
struct LifecycleInstance {
  int32_t currentTicks = 0;
  CombatantInstance* owner = nullptr;

  int32_t AdjustTicks(int32_t adjustment) {
    return currentTicks = std::max(AddPoints(currentTicks, adjustment), 0);
  }
};

// How long a move or an applied modifier stays active. This base class is permanent.
class Lifecycle {
 public:
  virtual ~Lifecycle() = default;

  // Empty if a record gives no lifecycle. Then the effect is also permanent, but a revive removes it.
  std::string Type;

  // Called for every event of the battle, and with OnExecution after the move itself has run.
  virtual void Update(MoveExecutionType, LifecycleInstance&, const MoveExecutionInfo&) const {}
  virtual LifecycleInstance GenerateInstance(CombatantInstance* owner) const { return {0, owner}; }
  virtual bool Alive(const LifecycleInstance&) const { return true; }
  // Creates the instance for something that the running ability applies to the target.
  LifecycleInstance Begin(const MoveExecutionInfo& execInfo, CombatantInstance& target) const;

  virtual std::string Validate() const { return {}; }
  bool IsValid() const { return Validate().empty(); }
  virtual std::string GetDescription() const { return Type + "</b> "; }

  static void Describe(::Type<Lifecycle>& type);
};

// Lasts for a certain number of events of one kind. Only those that the right side causes are counted.
class TickLifecycle final : public Lifecycle {
 public:
  int32_t Ticks = 0;
  MoveExecutionType ExecutionType = MoveExecutionType::None;
  MoveInstigatorType InstigatorType = MoveInstigatorType::Self;

  void Update(MoveExecutionType event, LifecycleInstance& instance,
              const MoveExecutionInfo& execInfo) const override;
  LifecycleInstance GenerateInstance(CombatantInstance* owner) const override { return {Ticks, owner}; }
  bool Alive(const LifecycleInstance& instance) const override { return instance.currentTicks > 0; }
  std::string Validate() const override;
  std::string GetDescription() const override;

  static void Describe(::Type<TickLifecycle>& type);
};

// Lasts until its owner has died. Only applied effects have an owner. Anything else ends at once.
class OwnerLifecycle final : public Lifecycle {
 public:
  JSON_MEMBER_ENUM(OwnerType, Caster, Target);
  OwnerType Owner = OwnerType::Caster;

  bool Alive(const LifecycleInstance& instance) const override;
  std::string GetDescription() const override;

  static void Describe(::Type<OwnerLifecycle>& type);
};

class LifecycleFactory {
 public:
  // Never null: a record without a known type gets a permanent lifecycle.
  static std::shared_ptr<const Lifecycle> Load(const Json::Value& record, Json::Reading& reading);
};

template <>
struct Json::FieldOf<std::shared_ptr<const Lifecycle>> : Json::PlainField<std::shared_ptr<const Lifecycle>> {
  static void Read(std::shared_ptr<const Lifecycle>& field, const Value& value, Reading& reading) {
    field = LifecycleFactory::Load(value, reading);
  }
  static Value Write(const std::shared_ptr<const Lifecycle>& field);
};
