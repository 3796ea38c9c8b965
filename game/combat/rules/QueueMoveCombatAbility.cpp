#include "game/combat/rules/QueueMoveCombatAbility.h"

#include "game/combat/rules/StatusModifiers.h"
#include "game/combat/sim/CombatSimHelpers.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/combat/sim/TargetUtils.h"

static const Json::Registered<QueueMoveCombatAbility> registered;

void QueueMoveCombatAbility::Describe(::Type<QueueMoveCombatAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(QueueMoveCombatAbility, MoveId, TargetOverride, PhaseRequirement, QueuedExecutionPhase,
              IgnoreCooldown, UseAssistTargeting);
  type.Field("AbilityMoveType", &QueueMoveCombatAbility::MoveType);
}

void QueueMoveCombatAbility::OnExecute(const RuleList<Modifier>&, MoveExecutionInfo& execInfo,
                                       AbilityHistoryList& results) const {
  // Find the targets even in events that do not matter, because this may use the battle's random numbers.
  const Borrowed<CombatantList> performers;
  GetAffectedTargets(execInfo, *performers);
  std::erase_if(*performers, std::mem_fn(&CombatantInstance::CanNotBeTargetedByNormalCombatAbility));
  if (PhaseRequirement != MoveExecutionType::None && PhaseRequirement != execInfo.executionType)
    performers->clear();

  const Borrowed<std::vector<TargetHitInfo>> hits;
  AbilityHistory history = NewHistory(0);  // reserves nothing, because often there is no target
  for (CombatantInstance* performer : *performers) {
    if (!RollHit(execInfo, *performer)) {
      Record(history, {.executionResult = AbilityExecutionResultType::Miss}, *performer);
      continue;
    }
    const Outcome outcome = Queue(*performer, execInfo);
    if (outcome == Outcome::NoTarget) continue;
    if (outcome == Outcome::Cancelled) {
      history.executionList.clear();
      break;
    }
    Record(history, {}, *performer);
    hits->push_back({performer, AbilityExecutionResultType::Hit});
  }
  execInfo.targetHitList.Push(*hits);
  if (!history.executionList.empty()) results.push_back(std::move(history));
}

// A target that does not have the move still counts as hit.
QueueMoveCombatAbility::Outcome QueueMoveCombatAbility::Queue(CombatantInstance& performer,
                                                              const MoveExecutionInfo& execInfo) const {
  std::shared_ptr<MoveInstance> move = GetMove(performer);
  if (!move) return Outcome::Hit;
  CombatantInstance* target =
      GetPriorityTarget(execInfo, performer.FactionID() == execInfo.actor->FactionID());

  if (!performer.HasTrueSight()) {
    const auto isHidden = [&](const CombatantInstance* enemy) {
      return UseAssistTargeting && enemy && enemy->HasModifier<InvisibilityModifier>() &&
             !enemy->HasModifier<TauntModifier>();
    };
    const Borrowed<CombatantList> candidates;
    if (TargetOverride == TargetOverrideType::RandomEnemy ||
        move->FirstAbilityTargetType() == AbilityTargetType::EnemyRandom) {
      TargetUtils::FindEnemySingleTargets(performer, *execInfo.targetList, *candidates);
      if (isHidden(CombatUtils::PickByGeneralChance(*candidates))) return Outcome::Cancelled;
    } else {
      if (isHidden(target)) return Outcome::Cancelled;
      *candidates = *execInfo.targetList;
    }
    if (target && std::ranges::find(*candidates, target) == candidates->end()) {
      target = candidates->empty() ? nullptr : candidates->front();
    }
  }
  if (!target) return Outcome::NoTarget;
  performer.QueueMoveExecution(QueuedExecutionPhase, std::move(move), *execInfo.targetList, target,
                               IgnoreCooldown);
  return Outcome::Hit;
}

// The last move that fits.
std::shared_ptr<MoveInstance> QueueMoveCombatAbility::GetMove(const CombatantInstance& performer) const {
  std::shared_ptr<MoveInstance> found;
  for (const auto& move : performer.MoveList()) {
    if (MoveId.empty() ? move->Type() == MoveType : move->Id() == MoveId) found = move;
  }
  return found;
}

CombatantInstance* QueueMoveCombatAbility::GetPriorityTarget(const MoveExecutionInfo& execInfo,
                                                             bool targetIsFriendly) const {
  const Borrowed<CombatantList> found;
  switch (TargetOverride) {
    case TargetOverrideType::Default:
      if (execInfo.priorityTarget) found->push_back(execInfo.priorityTarget);
      break;
    case TargetOverrideType::Caster:
      CombatSimHelpers::GetTargetsFromExecInfo(execInfo, AbilityTargetType::Caster, *found);
      break;
    case TargetOverrideType::CasterTarget:
      CombatSimHelpers::GetTargetsFromExecInfo(execInfo, AbilityTargetType::CasterTarget, *found);
      break;
    case TargetOverrideType::RandomEnemy: {
      const auto enemies = targetIsFriendly ? AbilityTargetType::EnemyAOE : AbilityTargetType::FriendlyAOE;
      CombatSimHelpers::GetTargetsFromExecInfo(execInfo, enemies, *found);
      std::erase_if(*found, [](const CombatantInstance* enemy) { return enemy->IsDead(); });
      return CombatUtils::PickByBattleChance(*found);
    }
  }
  return found->size() == 1 && !found->front()->IsDead() ? found->front() : nullptr;
}

std::string QueueMoveCombatAbility::GetDescription() const {
  return DescribeRule(Type, TargetType, MoveType) + (MoveId.empty() ? "" : MoveId + " ") +
         DescribeSetting(QueuedExecutionPhase) + " ";
}
