#include "game/combat/sim/TargetUtils.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/StatusModifiers.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"

namespace {

enum class Priority { Taunting, Normal, Invisible, None };

Priority PriorityOf(const CombatantInstance& enemy) {
  bool invisible = false;
  for (const auto& modifier : enemy.ModifierList()) {
    if (modifier->StatModifier) continue;  // most are stat modifiers, and this check is faster
    if (IsExactly<TauntModifier>(*modifier->Modifier)) return Priority::Taunting;
    invisible |= IsExactly<InvisibilityModifier>(*modifier->Modifier);
  }
  return invisible ? Priority::Invisible : Priority::Normal;
}

bool IsLivingEnemy(const CombatantInstance& attacker, const CombatantInstance& target) {
  return target.FactionID() != attacker.FactionID() && !target.IsFullyDead();
}

// Empty if the search gives no score for this.
std::optional<float> ScoreOf(AISearchType searchType, const CombatantInstance& attacker,
                             const CombatantInstance& target) {
  const auto stat = [&](HeroStat asked) { return target.GetStat(asked, true); };
  switch (searchType) {
    case AISearchType::Type:
      return CombatUtils::GetMatchupAttackModifier(attacker, target);
    case AISearchType::DRMod:
      return stat(HeroStat::DRMod);
    case AISearchType::AtkMod:
      return stat(HeroStat::AtkMod);
    case AISearchType::HealMod:
      return stat(HeroStat::HealMod);
    case AISearchType::StrMod:
      return stat(HeroStat::Strength);
    case AISearchType::AgiMod:
      return stat(HeroStat::Agility);
    case AISearchType::Stamina:
      return stat(HeroStat::Stamina);
    case AISearchType::HitPoints:
      return stat(HeroStat::HP);
    case AISearchType::CurrentHpPercent:
      return target.HealthPercentage();
    default:
      return std::nullopt;
  }
}

}  // namespace

void TargetUtils::FindFriendlyTargets(const CombatantInstance& combatant,
                                      const CombatantList& potentialTargets, CombatantList& foundTargets,
                                      bool includeSelf) {
  for (CombatantInstance* target : potentialTargets) {
    if (target->FactionID() != combatant.FactionID() || (target == &combatant && !includeSelf)) continue;
    foundTargets.push_back(target);
  }
}

void TargetUtils::FindEnemyTargetsPrioritized(const CombatantInstance& attacker,
                                              const CombatantList& potentialTargets,
                                              CombatantList& tauntTargets, CombatantList& normalTargets,
                                              CombatantList& invisibleTargets) {
  for (CombatantInstance* target : potentialTargets) {
    if (!IsLivingEnemy(attacker, *target)) continue;
    const Priority priority = PriorityOf(*target);
    (priority == Priority::Taunting ? tauntTargets
     : priority == Priority::Normal ? normalTargets
                                    : invisibleTargets)
        .push_back(target);
  }
}

void TargetUtils::FindEnemyTargets(const CombatantInstance& attacker, const CombatantList& potentialTargets,
                                   CombatantList& foundTargets) {
  const Borrowed<CombatantList> normal, invisible;
  FindEnemyTargetsPrioritized(attacker, potentialTargets, foundTargets, *normal, *invisible);
  foundTargets.insert(foundTargets.end(), normal->begin(), normal->end());
  foundTargets.insert(foundTargets.end(), invisible->begin(), invisible->end());
}

void TargetUtils::FindEnemySingleTargets(const CombatantInstance& attacker,
                                         const CombatantList& potentialTargets, CombatantList& foundTargets) {
  const size_t first = foundTargets.size();
  auto best = Priority::None;
  for (CombatantInstance* target : potentialTargets) {
    if (!IsLivingEnemy(attacker, *target)) continue;
    const Priority priority = PriorityOf(*target);
    if (priority > best) continue;
    if (priority < best) foundTargets.resize(first);
    best = priority;
    foundTargets.push_back(target);
  }
}

void TargetUtils::GetAllTargets(const CombatantInstance& attacker, const CombatantList& potentialTargets,
                                CombatantList& foundTargets, bool includeSelf) {
  (attacker.HasTrueSight() ? FindEnemyTargets : FindEnemySingleTargets)(attacker, potentialTargets,
                                                                        foundTargets);
  FindFriendlyTargets(attacker, potentialTargets, foundTargets, includeSelf);
}

void TargetUtils::GetTargetsByTargetType(CombatantInstance& combatant, AbilityTargetType targetType,
                                         const CombatantList& potentialTargets, CombatantList& foundTargets) {
  switch (targetType) {
    case AbilityTargetType::None:
    case AbilityTargetType::Caster:
      return;
    case AbilityTargetType::TargetSelf:
      return foundTargets.push_back(&combatant);
    case AbilityTargetType::EnemySingle:
    case AbilityTargetType::EnemyRandom:
      if (!combatant.HasTrueSight()) return FindEnemySingleTargets(combatant, potentialTargets, foundTargets);
      [[fallthrough]];
    case AbilityTargetType::EnemyAOE:
      return FindEnemyTargets(combatant, potentialTargets, foundTargets);
    case AbilityTargetType::FriendlySingle:
    case AbilityTargetType::FriendlyRandomIncludingSelf:
    case AbilityTargetType::FriendlyAOE:
      return FindFriendlyTargets(combatant, potentialTargets, foundTargets, true);
    case AbilityTargetType::FriendlyRandom:
    case AbilityTargetType::FriendlyAOEExcludeSelf:
    case AbilityTargetType::FriendlyAOEExcludeMainTarget:
    case AbilityTargetType::Teammate:
      return FindFriendlyTargets(combatant, potentialTargets, foundTargets, false);
    case AbilityTargetType::Any:
    case AbilityTargetType::All:
      return GetAllTargets(combatant, potentialTargets, foundTargets, true);
    case AbilityTargetType::AnyExcludeSelf:
    case AbilityTargetType::AllExcludeSelf:
      return GetAllTargets(combatant, potentialTargets, foundTargets, false);
    default:
      LoggingManager::Log("TargetUtils:GetTargetsByTargetType: targetType = " + NameOrNumber(targetType) +
                          " is not supported.");
  }
}

bool TargetUtils::IsChosen(AbilityTargetType targetType) {
  switch (targetType) {
    case AbilityTargetType::None:
    case AbilityTargetType::Caster:
    case AbilityTargetType::EnemyAttacker:
    case AbilityTargetType::CasterTarget:
    case AbilityTargetType::ParentAbilityHit:
      return false;
    default:
      return true;
  }
}

void TargetUtils::FilterAliveTargets(const MoveInstance& move, const CombatantList& potentialTargets,
                                     CombatantList& filteredTargets) {
  const bool wantsDead = move.FirstAbilityTargetsDead();
  std::ranges::copy_if(
      potentialTargets, std::back_inserter(filteredTargets),
      [wantsDead](const CombatantInstance* target) { return target->IsDead() == wantsDead; });
}

void TargetUtils::FindTargetsOf(const MoveInstance& move, CombatantInstance& combatant,
                                const CombatantList& potentialTargets, CombatantList& foundTargets) {
  const Borrowed<CombatantList> candidates;
  GetTargetsByTargetType(combatant, move.FirstAbilityTargetType(), potentialTargets, *candidates);
  FilterAliveTargets(move, *candidates, foundTargets);
}

void TargetUtils::FilterTargetsByAliveStatus(TargetStatusType status, CombatantList& targets) {
  if (status != TargetStatusType::Alive && status != TargetStatusType::Dead) return;
  const bool wantsDead = status == TargetStatusType::Dead;
  std::erase_if(targets,
                [wantsDead](const CombatantInstance* target) { return target->IsFullyDead() != wantsDead; });
}

void TargetUtils::FilterTargetsBySearchCondition(const CombatantInstance& combatant,
                                                 const SearchCondition& condition,
                                                 const CombatantList& potentialTargets,
                                                 CombatantList& foundTargets) {
  const bool wantsHighest = condition.ConditionType == AIConditionType::Highest ||
                            condition.ConditionType == AIConditionType::Advantage;
  const size_t first = foundTargets.size();
  std::optional<float> best;
  for (CombatantInstance* target : potentialTargets) {
    const std::optional<float> score = ScoreOf(condition.SearchType, combatant, *target);
    if (!score || condition.ConditionType == AIConditionType::None) break;
    if (best && *score != *best) {
      if ((*score > *best) != wantsHighest) continue;
      foundTargets.resize(first);
    }
    best = score;
    foundTargets.push_back(target);
  }
  if (foundTargets.size() == first) {
    foundTargets.insert(foundTargets.end(), potentialTargets.begin(), potentialTargets.end());
  }
}
