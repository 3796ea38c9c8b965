#include "game/combat/rules/MoveInstance.h"

#include "game/combat/rules/ApplyModifierAbility.h"
#include "game/combat/rules/ValueModifiers.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/combat/sim/TargetUtils.h"

void MoveInstance::Teardown() {
  _moveData.reset();
  _aiAbilityProto.reset();
}

std::string_view MoveInstance::FirstAbilityType() const {
  const CombatAbility* ability = FirstAbility();
  return ability ? std::string_view(ability->Type) : std::string_view();
}
AbilityTargetType MoveInstance::FirstAbilityTargetType() const {
  const CombatAbility* ability = FirstAbility();
  return ability ? ability->TargetType : AbilityTargetType::None;
}
bool MoveInstance::FirstAbilityTargetsFriendly() const {
  const CombatAbility* ability = FirstAbility();
  return ability && ability->TargetsFriendly();
}
bool MoveInstance::FirstAbilityTargetAoE() const {
  const CombatAbility* ability = FirstAbility();
  return ability && ability->TargetsAoE();
}
bool MoveInstance::FirstAbilityTargetsDead() const {
  const CombatAbility* ability = FirstAbility();
  return ability && ability->TargetsDead();
}

int32_t MoveInstance::GetAdjustedCooldown(CombatantInstance& owner,
                                          const CombatantList& potentialTargets) const {
  const Borrowed<MoveExecutionInfo> execInfo;
  execInfo->Setup(owner, &potentialTargets, &owner, nullptr, MoveExecutionType::None);
  int32_t cooldown = _moveData->Cooldown;
  for (const auto& entry : owner.ModifierList()) {
    const auto* change = dynamic_cast<const MaxCooldownModifier*>(entry->Modifier.get());
    // A move without a cooldown never gets one from its owner's modifiers, so a hero keeps the basic move.
    if (change && _moveData->Cooldown > 0)
      cooldown = AddPoints(cooldown, change->GetAdjustmentValue(*execInfo));
  }
  for (const auto& modifier : _moveData->Modifiers) {
    const auto* change = dynamic_cast<const MaxCooldownModifier*>(modifier.get());
    if (change && change->CanApply(*execInfo))
      cooldown = AddPoints(cooldown, change->GetAdjustmentValue(*execInfo));
  }
  return cooldown;
}

bool MoveInstance::CanExecute(MoveExecutionInfo& execInfo) const {
  // Always check the requirements, and check them first: they may use the battle's random numbers.
  const bool meetsRequirements = MeetsRequirements(execInfo);
  const bool isReady = _currentCooldown < 1 || _moveData->Cooldown < 1 || execInfo.ignoreCooldown;
  // A move without a choreography runs even while its owner is stunned.
  const bool canMove = _moveData->ChoreographyId.empty() || !execInfo.actor->IsStunned();
  return meetsRequirements && isReady && canMove && IsAlive() &&
         CombatUtils::CheckForValidMoveInstigator(execInfo, _moveData->InstigatorType);
}

std::shared_ptr<MoveHistory> MoveInstance::TryExecute(MoveExecutionInfo& execInfo) {
  if (!CanExecute(execInfo) || !execInfo.priorityTarget) return nullptr;
  const bool suits = execInfo.priorityTarget->IsDead() == FirstAbilityTargetsDead();
  return suits || _moveData->IsPreDeathMove ? Execute(execInfo) : nullptr;
}

// An ability can see the results of the move's earlier abilities, but not those of its own parents.
static void RunAbilities(const MoveModel& move, MoveExecutionInfo& execInfo, AbilityHistoryList& done) {
  const Borrowed<AbilityHistoryList> room, results;
  done.swap(*room);  // grows in a borrowed buffer, and gets its own once the size is known
  for (const auto& ability : move.Abilities) {
    if (ability->CanExecute(execInfo)) ability->Execute(move.Modifiers, execInfo, *results);
    std::ranges::move(*results, std::back_inserter(done));
    results->clear();
  }
  done.swap(*room);
  done.assign(std::move_iterator(room->begin()), std::move_iterator(room->end()));
}

std::shared_ptr<MoveHistory> MoveInstance::Execute(MoveExecutionInfo& execInfo) {
  const std::shared_ptr<const MoveModel> move = _moveData;  // the move may be removed while it runs
  const auto history = std::make_shared<MoveHistory>();
  history->moveId = move->Id;
  history->actorId = execInfo.actor->Id();
  history->choreographyId = move->ChoreographyId;
  history->targetId = execInfo.priorityTarget->Id();
  history->move = move;
  history->executionType = execInfo.executionType;
  execInfo.Remember(history);  // before the abilities run: they may look for this very move

  if (!execInfo.ignoreCooldown) {
    _currentCooldown = AddPoints(GetAdjustedCooldown(*execInfo.owner, *execInfo.targetList), 1);
  }
  RunAbilities(*move, execInfo, history->abilityHistoryList);
  move->LifeCycle->Update(MoveExecutionType::OnExecution, LifecycleInstance, execInfo);
  return history->abilityHistoryList.empty() ? nullptr : history;
}

std::shared_ptr<MoveHistory> MoveInstance::TickUpdate(MoveExecutionType event, MoveExecutionInfo& execInfo) {
  std::shared_ptr<MoveHistory> history;
  if (event == _moveData->ExecutionType &&
      CombatUtils::CheckForValidMoveInstigator(execInfo, _moveData->InstigatorType)) {
    if (event != MoveExecutionType::Selected) history = TryExecute(execInfo);
    AdjustCooldown(-1);
  }
  // If the move has revived its bearer, it was removed together with all other effects.
  if (_moveData) _moveData->LifeCycle->Update(event, LifecycleInstance, execInfo);
  return history;
}

MoveStatus MoveInstance::GetMoveStatus(CombatantInstance& owner, const CombatantList& targets) const {
  MoveStatus status;
  status.OnCooldown = _currentCooldown > 0;
  status.Blocked = owner.GetAbilityBlocked() && Type() != AbilityMoveType::Basic;

  const Borrowed<CombatantList> candidates;
  TargetUtils::GetTargetsByTargetType(owner, FirstAbilityTargetType(), targets, *candidates);
  TargetUtils::FilterTargetsByAliveStatus(
      FirstAbilityTargetsDead() ? TargetStatusType::Dead : TargetStatusType::Alive, *candidates);
  // The player cannot aim at the fallen who cannot be revived.
  if (FirstAbilityTargetsDead()) std::erase_if(*candidates, std::not_fn(&CombatantInstance::Revivable));
  status.HasNoTarget = candidates->empty();

  const Borrowed<MoveExecutionInfo> execInfo;
  execInfo->Setup(owner, &targets, nullptr, nullptr, MoveExecutionType::None);
  status.HasRequirements = !_moveData->Requirements.empty() &&
                           std::ranges::none_of(*candidates, [&](CombatantInstance* candidate) {
                             execInfo->priorityTarget = candidate;
                             return MeetsRequirements(*execInfo);
                           });
  return status;
}

static bool HasToBeLearned(const CombatAbility& ability) {
  return std::ranges::any_of(ability.Requirements,
                             [](const auto& needed) { return needed->Type == "MoveUpgradeRequirement"; });
}

// Abilities that a hero must learn do not count: a guard who learns to heal is still no healer.
bool MoveInstance::HasAbilityType(std::string_view abilityType) const {
  const auto isOrHolds = [&](const auto& self, const RuleList<CombatAbility>& abilities) -> bool {
    return std::ranges::any_of(abilities, [&](const auto& ability) {
      return !HasToBeLearned(*ability) && (ability->Type == abilityType || self(self, ability->Abilities));
    });
  };
  return isOrHolds(isOrHolds, _moveData->Abilities);
}

static bool WillApply(const RuleList<CombatAbility>& abilities, MoveExecutionInfo& execInfo,
                      std::string_view modifierType, bool toFriends) {
  return std::ranges::any_of(abilities, [&](const auto& ability) {
    if (WillApply(ability->Abilities, execInfo, modifierType, toFriends)) return true;
    const auto* applying = dynamic_cast<const ApplyModifierAbility*>(ability.get());
    return applying && (!toFriends || applying->TargetsFriendly()) &&
           applying->WillApplyModifier(execInfo, modifierType);
  });
}

bool MoveInstance::WillApplyModifier(MoveExecutionInfo& execInfo, std::string_view modifierType,
                                     bool toFriends) const {
  return WillApply(_moveData->Abilities, execInfo, modifierType, toFriends);
}
