#include "game/combat/sim/CombatSimHelpers.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/DamageCombatAbility.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"

namespace {

constexpr int32_t noLimit = std::numeric_limits<int32_t>::max();

template <class Wanted>
void AddAll(const MoveExecutionInfo& execInfo, CombatantList& targets, Wanted wanted) {
  std::ranges::copy_if(*execInfo.targetList, std::back_inserter(targets), wanted);
}

// Uses a random number only if there is a candidate.
template <class Wanted>
void AddOneByChance(const MoveExecutionInfo& execInfo, CombatantList& targets, Wanted wanted) {
  const Borrowed<CombatantList> eligible;
  AddAll(execInfo, *eligible, wanted);
  if (!eligible->empty()) targets.push_back(CombatUtils::PickByBattleChance(*eligible));
}

template <class Count>
CombatantInstance* FindWithMost(const CombatantList& combatants, Count count) {
  const Borrowed<CombatantList> tied;
  std::ptrdiff_t most = 0;
  for (CombatantInstance* combatant : combatants) {
    if (combatant->IsFullyDead()) continue;
    const std::ptrdiff_t has = count(*combatant);
    if (has > most) tied->clear();
    if (has >= most) tied->push_back(combatant);
    most = std::max(most, has);
  }
  return CombatUtils::PickByBattleChance(*tied);
}

bool Suits(const CharacterModifier& entry, const CombatSimHelpers::EffectFilter& filter) {
  const Modifier& modifier = *entry.Modifier;
  if (!modifier.DisplayStatusEffectIcon || !Matches(filter.tag, modifier.Tag)) return false;
  if ((filter.forRemoval && !entry.CanBeRemoved()) || (filter.forCopy && !entry.CanBeCopied())) return false;
  if (!filter.modifierType.empty() && modifier.Type != filter.modifierType) return false;
  if (filter.modifierType != "StatModifier" || filter.stat == HeroStat::Any) return true;
  return entry.StatModifier && entry.StatModifier->Stat == filter.stat;
}

bool Suits(const MoveInstance& move, const CombatSimHelpers::EffectFilter& filter) {
  return move.MoveData()->DisplayStatusEffectIcon && Matches(filter.tag, move.MoveData()->StatusEffectTag) &&
         (!filter.forRemoval || move.CanBeRemoved()) && (!filter.forCopy || move.CanBeCopied());
}

void Collect(CombatantInstance& combatant, const CombatSimHelpers::EffectFilter& filter, int32_t allowance,
             CombatantModifierPairs& pairs) {
  if (filter.kind != ModifierKindOptions::Move) {
    for (const auto& modifier : combatant.ModifierList()) {
      if (allowance <= 0) return;
      if (!Suits(*modifier, filter)) continue;
      pairs.push_back({&combatant, modifier, nullptr});
      --allowance;
    }
  }
  if (filter.kind != ModifierKindOptions::Modifier) {
    for (const auto& move : combatant.AppliedMoveList()) {
      if (allowance <= 0) return;
      if (!Suits(*move, filter)) continue;
      pairs.push_back({&combatant, nullptr, move});
      --allowance;
    }
  }
}

// Drops random pairs from the index `first` on, until `amount` of them are left.
void DropByChance(CombatantModifierPairs& pairs, std::ptrdiff_t first, int32_t amount) {
  while (std::ssize(pairs) - first > std::max(amount, 0)) {
    IRandomNumberGenerator& random = pairs.back().combatantInstance->Battle().Random();
    pairs.erase(pairs.begin() + first + random.Range(0, static_cast<int32_t>(std::ssize(pairs) - first)));
  }
}

}  // namespace

void CombatantModifierPair::TakeOff() const {
  if (characterModifier) combatantInstance->RemoveModifier(characterModifier);
  if (moveInstance) combatantInstance->RemoveMove(moveInstance);
}

void CombatSimHelpers::GetTargetsFromExecInfo(const MoveExecutionInfo& execInfo, AbilityTargetType targetType,
                                              CombatantList& targets) {
  CombatantInstance* actor = execInfo.actor;
  CombatantInstance* chosen = execInfo.priorityTarget;
  const auto isEnemy = [&](const CombatantInstance* other) {
    return other->FactionID() != actor->FactionID();
  };
  const auto isFriend = [&](const CombatantInstance* other) { return !isEnemy(other); };
  const auto isOtherFriend = [&](const CombatantInstance* other) {
    return !isEnemy(other) && other != actor;
  };
  const auto addChosenIf = [&](bool wanted) {
    if (wanted) targets.push_back(chosen);
  };

  switch (targetType) {
    case AbilityTargetType::None:
      return;
    case AbilityTargetType::TargetSelf:
      return targets.push_back(actor);
    case AbilityTargetType::EnemySingle:
      return addChosenIf(chosen && isEnemy(chosen));
    case AbilityTargetType::EnemyAttacker:
      return FindTargetsWhoAffectedActor(execInfo, DamageCombatAbility::TypeID,
                                         AbilityExecutionResultType::Hit, targets);
    case AbilityTargetType::EnemyRandom:
      return AddOneByChance(execInfo, targets, isEnemy);
    case AbilityTargetType::EnemyAOE:
      return AddAll(execInfo, targets, isEnemy);
    case AbilityTargetType::FriendlySingle:
      return addChosenIf(chosen && isFriend(chosen));
    case AbilityTargetType::FriendlyRandomIncludingSelf:
      return AddOneByChance(execInfo, targets, isFriend);
    case AbilityTargetType::FriendlyRandom:
      return AddOneByChance(execInfo, targets, isOtherFriend);
    case AbilityTargetType::FriendlyAOE:
      return AddAll(execInfo, targets, isFriend);
    case AbilityTargetType::FriendlyAOEExcludeSelf:
      return AddAll(execInfo, targets, isOtherFriend);
    case AbilityTargetType::FriendlyAOEExcludeMainTarget:
      return AddAll(execInfo, targets,
                    [&](const CombatantInstance* other) { return isFriend(other) && other != chosen; });
    case AbilityTargetType::Teammate:
      return addChosenIf(chosen && isOtherFriend(chosen));
    case AbilityTargetType::Caster:
      return FindFirstTargetWhoPerformedAMove(execInfo, targets);
    case AbilityTargetType::CasterTarget:
      return FindCastersTarget(execInfo, targets);
    case AbilityTargetType::ParentAbilityHit:
      for (const TargetHitInfo& hit : execInfo.targetHitList.Top()) targets.push_back(hit.Target);
      return;
    case AbilityTargetType::Any:
      return addChosenIf(chosen);
    case AbilityTargetType::AnyExcludeSelf:
      return addChosenIf(chosen && chosen != actor);
    case AbilityTargetType::All:
      return AddAll(execInfo, targets, [](const CombatantInstance*) { return true; });
    case AbilityTargetType::AllExcludeSelf:
      return AddAll(execInfo, targets, [&](const CombatantInstance* other) { return other != actor; });
  }
  LoggingManager::Log("CombatSimHelpers::GetTargetsFromExecInfo: type = " + NameOrNumber(targetType) +
                      " is not supported.");
}

void CombatSimHelpers::FindFirstTargetWhoPerformedAMove(const MoveExecutionInfo& execInfo,
                                                        CombatantList& targets) {
  if (execInfo.history) {
    for (const auto& move : *execInfo.history) {
      if (move->executionType != MoveExecutionType::Selected) continue;
      CombatantInstance* caster = FindById(*execInfo.targetList, move->actorId);
      if (!caster || caster->IsUsingPredeath() || std::ranges::find(targets, caster) != targets.end()) {
        continue;
      }
      return targets.push_back(caster);
    }
  }
  if (!targets.empty() || !execInfo.instigator) return;
  if (CombatantInstance* instigator = FindById(*execInfo.targetList, execInfo.instigator->Id())) {
    targets.push_back(instigator);
  }
}

void CombatSimHelpers::FindCastersTarget(const MoveExecutionInfo& execInfo, CombatantList& targets) {
  if (!execInfo.history) return;
  for (const auto& move : *execInfo.history) {
    if (move->executionType != MoveExecutionType::Selected) continue;
    if (CombatantInstance* target = FindById(*execInfo.targetList, move->targetId)) {
      return targets.push_back(target);
    }
  }
}

void CombatSimHelpers::FindTargetsWhoAffectedActor(const MoveExecutionInfo& execInfo,
                                                   std::string_view abilityType,
                                                   AbilityExecutionResultType result,
                                                   CombatantList& targets) {
  if (!execInfo.history) return;
  for (const auto& move : *execInfo.history) {
    if (!AttackerAffectedTarget(move->actorId, execInfo.actor->Id(), *move, abilityType, result)) continue;
    AddOnce(targets, FindById(*execInfo.targetList, move->actorId));
  }
}

bool CombatSimHelpers::AttackerAffectedTarget(std::string_view attackerId, std::string_view targetId,
                                              const MoveHistory& move, std::string_view abilityType,
                                              AbilityExecutionResultType result) {
  if (move.actorId != attackerId) return false;
  return std::ranges::any_of(move.abilityHistoryList, [&](const AbilityHistory& ability) {
    return ability.abilityType == abilityType &&
           std::ranges::any_of(ability.executionList, [&](const ExecutionHistory& execution) {
             return execution.targetId == targetId && execution.executionResult == result;
           });
  });
}

CombatantInstance* CombatSimHelpers::GetLifecycleOwner(const Lifecycle& lifecycle, CombatantInstance* caster,
                                                       CombatantInstance* target) {
  const auto* owned = dynamic_cast<const OwnerLifecycle*>(&lifecycle);
  if (!owned) return nullptr;
  if (owned->Owner == OwnerLifecycle::OwnerType::Caster) return caster;
  return owned->Owner == OwnerLifecycle::OwnerType::Target ? target : nullptr;
}

CombatantInstance* CombatSimHelpers::GetCombatantWithMostModifiers(const CombatantList& combatants,
                                                                   StatusEffectTagOptions tag,
                                                                   bool forRemoval) {
  const EffectFilter filter{.tag = tag, .forRemoval = forRemoval};
  return FindWithMost(combatants, [&](const CombatantInstance& combatant) {
    const auto suits = [&](const auto& entry) { return Suits(*entry, filter); };
    return std::ranges::count_if(combatant.ModifierList(), suits) +
           std::ranges::count_if(combatant.AppliedMoveList(), suits);
  });
}

CombatantInstance* CombatSimHelpers::GetCombatantWithMostMoves(const CombatantList& combatants,
                                                               std::string_view moveId, bool forRemoval) {
  const EffectFilter filter{.forRemoval = forRemoval};
  return FindWithMost(combatants, [&](const CombatantInstance& combatant) {
    return std::ranges::count_if(combatant.AppliedMoveList(), [&](const auto& move) {
      return move->Id() == moveId && Suits(*move, filter);
    });
  });
}

void CombatSimHelpers::GetModifiersFromCombatants(const CombatantList& combatants, const EffectFilter& filter,
                                                  int32_t amount, bool perCharacter,
                                                  CombatantModifierPairs& pairs) {
  const auto first = std::ssize(pairs);
  for (CombatantInstance* combatant : combatants) {
    if (!combatant->IsFullyDead()) Collect(*combatant, filter, perCharacter ? amount : noLimit, pairs);
  }
  if (!perCharacter) DropByChance(pairs, first, amount);
}

void CombatSimHelpers::GetCombatantsWithModsAndMoves(const CombatantList& combatants,
                                                     const EffectFilter& filter,
                                                     CombatantModifierPairs& pairs) {
  EffectFilter any = filter;
  any.forRemoval = any.forCopy = false;
  GetModifiersFromCombatants(combatants, any, noLimit, true, pairs);
}

void CombatSimHelpers::GetMovesFromCombatants(const CombatantList& combatants, std::string_view moveId,
                                              StatusEffectTagOptions tag, int32_t amount, bool perCharacter,
                                              bool forRemoval, CombatantModifierPairs& pairs) {
  const auto first = std::ssize(pairs);
  for (CombatantInstance* combatant : combatants) {
    if (combatant->IsFullyDead()) continue;
    int32_t allowance = perCharacter ? amount : noLimit;
    for (const auto& move : combatant->AppliedMoveList()) {
      if (allowance <= 0) break;
      const bool suits = moveId.empty() ? Suits(*move, EffectFilter{.tag = tag}) : move->Id() == moveId;
      if (!suits || (forRemoval && !move->CanBeRemoved())) continue;
      pairs.push_back({combatant, nullptr, move});
      --allowance;
    }
  }
  if (!perCharacter) DropByChance(pairs, first, amount);
}
