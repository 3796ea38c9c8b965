#pragma once

#include "game/combat/rules/MoveModel.h"

// Why a move can or cannot be chosen now.
struct MoveStatus {
  bool Blocked = false;
  bool HasRequirements = false;  // it has some, and no target meets them
  bool OnCooldown = false;
  bool HasNoTarget = false;

  bool IsEnabled() const { return !Blocked && !HasRequirements && !OnCooldown && !HasNoTarget; }
};

// One combatant's use of a move: its own, or one that an ability applied to it as a status effect.
class MoveInstance {
 public:
  MoveInstance(std::shared_ptr<const MoveModel> moveData,
               std::shared_ptr<const AIAbilityPrototype> aiAbilityProto, int32_t initialCooldown)
      : LifecycleInstance(moveData->LifeCycle->GenerateInstance(nullptr)),
        _moveData(std::move(moveData)),
        _aiAbilityProto(std::move(aiAbilityProto)),
        _currentCooldown(initialCooldown) {}
  explicit MoveInstance(const std::shared_ptr<const MoveModel>& moveData)
      : MoveInstance(moveData, nullptr, moveData->InitialCooldown) {}
  void Teardown();  // after this, the move has no definition

  ::LifecycleInstance LifecycleInstance;

  const std::shared_ptr<const MoveModel>& MoveData() const { return _moveData; }
  const std::string& Id() const { return _moveData->Id; }
  AbilityMoveType Type() const { return _moveData->AbilityType; }
  bool IsAlive() const { return _moveData && _moveData->LifeCycle->Alive(LifecycleInstance); }
  bool CanBeRemoved() const { return !_moveData->CanNotBeRemoved; }
  bool CanBeCopied() const { return _moveData->CanBeCopied; }
  const std::shared_ptr<const AIAbilityPrototype>& AIAbilityProto() const { return _aiAbilityProto; }

  // The first ability stands for the whole move. A move without abilities has no type and no targets.
  const CombatAbility* FirstAbility() const { return _moveData->FirstAbility(); }
  std::string_view FirstAbilityType() const;
  AbilityTargetType FirstAbilityTargetType() const;
  bool FirstAbilityTargetsFriendly() const;
  bool FirstAbilityTargetAoE() const;
  bool FirstAbilityTargetsDead() const;

  int32_t CurrentCooldown() const { return _currentCooldown; }
  void AdjustCooldown(int32_t delta) { _currentCooldown = std::max(AddPoints(_currentCooldown, delta), 0); }
  int32_t GetAdjustedCooldown(CombatantInstance& owner, const CombatantList& potentialTargets) const;
  int32_t AdjustLifecycleTicks(int32_t adjustment) { return LifecycleInstance.AdjustTicks(adjustment); }

  bool MeetsRequirements(MoveExecutionInfo& execInfo) const {
    return Requirement::AreMet(_moveData->Requirements, execInfo);
  }
  bool CanExecute(MoveExecutionInfo& execInfo) const;
  // Callers must hold a pointer to the move while it runs, because it may remove itself from its bearer.
  // Returns what the move did; null if it could not run or did nothing.
  std::shared_ptr<MoveHistory> TryExecute(MoveExecutionInfo& execInfo);
  std::shared_ptr<MoveHistory> Execute(MoveExecutionInfo& execInfo);
  // Called for every event of the battle: runs a move that waits for that event, and counts down.
  std::shared_ptr<MoveHistory> TickUpdate(MoveExecutionType event, MoveExecutionInfo& execInfo);

  MoveStatus GetMoveStatus(CombatantInstance& owner, const CombatantList& targets) const;
  bool HasAbilityType(std::string_view abilityType) const;
  // Whether an ability applies such a modifier to anybody or, with `toFriends`, to friends.
  bool WillApplyModifier(MoveExecutionInfo& execInfo, std::string_view modifierType, bool toFriends) const;

 private:
  std::shared_ptr<const MoveModel> _moveData;
  std::shared_ptr<const AIAbilityPrototype> _aiAbilityProto;
  int32_t _currentCooldown;
};
