#pragma once

#include "game/combat/rules/Lifecycle.h"
#include "game/combat/rules/StatModifier.h"

// A modifier that is active on a combatant. Its definitions are shared with the ability that applied it.
class CharacterModifier {
 public:
  CharacterModifier(std::shared_ptr<const ::Modifier> modifier, std::shared_ptr<const ::Lifecycle> lifecycle,
                    ::LifecycleInstance instance);

  const std::shared_ptr<const ::Modifier> Modifier;
  const std::shared_ptr<const ::Lifecycle> Lifecycle;
  ::LifecycleInstance LifecycleInstance;
  // The modifier if it changes a stat, otherwise null. Stats are read all the time, so this saves a cast.
  const ::StatModifier* const StatModifier;

  bool IsAlive() const { return Lifecycle->Alive(LifecycleInstance); }
  bool CanBeRemoved() const { return !Modifier->CanNotBeRemoved; }
  bool CanBeCopied() const { return Modifier->CanBeCopied; }
  void TickUpdate(MoveExecutionType event, const MoveExecutionInfo& execInfo) {
    Lifecycle->Update(event, LifecycleInstance, execInfo);
  }
  int32_t AdjustLifecycleTicks(int32_t adjustment) { return LifecycleInstance.AdjustTicks(adjustment); }
};
