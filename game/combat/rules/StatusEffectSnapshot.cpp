#include "game/combat/rules/StatusEffectSnapshot.h"

#include "game/combat/rules/CharacterModifier.h"
#include "game/combat/rules/MoveInstance.h"

StatusEffectSnapshot::StatusEffectSnapshot(const CharacterModifier& modifier)
    : Type(modifier.Modifier->Type),
      SubType(modifier.Modifier->GetSubType()),
      Value(modifier.Modifier->GetValue()),
      DisplayIcon(modifier.Modifier->DisplayStatusEffectIcon),
      Icon(modifier.Modifier->Icon),
      Name(modifier.Modifier->Name),
      Description(modifier.Modifier->Description),
      LifecycleType(modifier.Lifecycle->Type),
      LifecycleTicks(modifier.LifecycleInstance.currentTicks),
      IsAlive(modifier.IsAlive()),
      Tag(modifier.Modifier->Tag),
      VisibilityOrder(modifier.Modifier->VisibilityOrder),
      _definition(modifier.Modifier),
      _lifecycle(modifier.Lifecycle) {}

StatusEffectSnapshot::StatusEffectSnapshot(const MoveInstance& move)
    : Type(move.FirstAbilityType()),
      DisplayIcon(move.MoveData()->DisplayStatusEffectIcon),
      Icon(move.MoveData()->Icon),
      Name(move.MoveData()->Name),
      Description(move.MoveData()->Description),
      LifecycleType(move.MoveData()->LifeCycle->Type),
      LifecycleTicks(move.LifecycleInstance.currentTicks),
      IsPassive(move.MoveData()->IsPassive()),
      PassiveType(move.MoveData()->PassiveType),
      IsAlive(move.IsAlive()),
      Tag(move.MoveData()->StatusEffectTag),
      VisibilityOrder(move.MoveData()->VisibilityOrder),
      _definition(move.MoveData()),
      _lifecycle(move.MoveData()->LifeCycle) {
  if (const CombatAbility* ability = move.FirstAbility()) {
    SubType = ability->GetSubType();
    Value = ability->GetValue();
  }
}
