#include "game/combat/rules/CombatAbility.h"

#include "engine/base/Random.h"
#include "game/combat/rules/StatModifier.h"
#include "game/combat/rules/TargetModifiers.h"
#include "game/combat/rules/ValueModifiers.h"
#include "game/combat/sim/CombatSimHelpers.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/combat/sim/TargetUtils.h"

void CombatAbility::Describe(::Type<CombatAbility>& type) {
  JSON_FIELDS(CombatAbility, Type, TargetType, HitChance, AlwaysHit, ExecutionChance, ChoreographyId,
              Abilities, Modifiers, Requirements);
}

bool CombatAbility::TargetsAoE() const {
  switch (TargetType) {
    case AbilityTargetType::EnemyAOE:
    case AbilityTargetType::FriendlyAOE:
    case AbilityTargetType::FriendlyAOEExcludeSelf:
    case AbilityTargetType::FriendlyAOEExcludeMainTarget:
    case AbilityTargetType::All:
    case AbilityTargetType::AllExcludeSelf:
      return true;
    default:
      return false;
  }
}

bool CombatAbility::TargetsFriendly() const {
  return TargetType == AbilityTargetType::TargetSelf ||
         (TargetType >= AbilityTargetType::FriendlySingle && TargetType <= AbilityTargetType::Teammate);
}

void CombatAbility::GetAbilityTypes(std::vector<std::string>& types) const {
  types.push_back(Type);
  for (const auto& child : Abilities) child->GetAbilityTypes(types);
}

void CombatAbility::Execute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                            AbilityHistoryList& results) const {
  const float chance = CalculateExecutionChance(moveMods, execInfo);
  execInfo.effectiveHitChance = CalculateHitChance(moveMods, execInfo);
  if (!CombatUtils::RollAbilityExecutionChance(execInfo.actor->Battle(), chance)) return;

  OnExecute(moveMods, execInfo, results);
  for (const auto& child : Abilities) {
    if (child->CanExecute(execInfo)) child->Execute(moveMods, execInfo, results);
  }
  execInfo.targetHitList.Pop();
}

float CombatAbility::CalculateExecutionChance(const RuleList<Modifier>& moveMods,
                                              MoveExecutionInfo& execInfo) const {
  float chance = ExecutionChance;
  for (const RuleList<Modifier>* modifiers : {&moveMods, &Modifiers}) {
    for (const auto& modifier : *modifiers) {
      const auto* added = dynamic_cast<const ExecutionChanceModifier*>(modifier.get());
      if (!added || !added->CanApply(execInfo)) continue;
      chance += CombatUtils::GetCalculatedScore(added->ScoringType, added->Value, ExecutionChance);
    }
  }
  return std::clamp<float>(chance, MinHitChance, MaxHitChance);
}

// May leave 0 to 100: evasion and the like still count against it.
float CombatAbility::CalculateHitChance(const RuleList<Modifier>& moveMods,
                                        MoveExecutionInfo& execInfo) const {
  float chance = HitChance;
  for (const RuleList<Modifier>* modifiers : {&moveMods, &Modifiers}) {
    for (const auto& modifier : *modifiers) {
      const auto* stat = dynamic_cast<const StatModifier*>(modifier.get());
      if (!stat || !stat->CanApply(execInfo)) continue;
      const float value = stat->GetValue(execInfo);
      if (stat->Stat != HeroStat::HitChanceMod) continue;
      chance += CombatUtils::GetCalculatedScore(stat->ScoringType, value, HitChance);
    }
  }
  return chance;
}

void CombatAbility::GetAffectedTargets(MoveExecutionInfo& execInfo, CombatantList& affectedTargets) const {
  const Borrowed<CombatantList> reachable;
  for (CombatantInstance* combatant : *execInfo.targetList) {
    if (TargetsEverybody() || combatant->IsFullyDead() == TargetsDead()) reachable->push_back(combatant);
  }
  const CombatantList* all = std::exchange(execInfo.targetList, &*reachable);
  CombatSimHelpers::GetTargetsFromExecInfo(execInfo, TargetType, affectedTargets);
  execInfo.targetList = all;
  for (const auto& modifier : Modifiers) {
    const auto* filter = dynamic_cast<const ITargetModifier*>(modifier.get());
    if (filter) filter->FilterTargets(affectedTargets, execInfo);
  }
}

// A random enemy is picked like a single one: taunts draw the blow, invisibility averts it. That pick comes
// from the general generator, not from the battle's.
void CombatAbility::FindTargets(MoveExecutionInfo& execInfo, CombatantList& targets) const {
  if (TargetType != AbilityTargetType::EnemyRandom || execInfo.actor->HasTrueSight()) {
    return GetAffectedTargets(execInfo, targets);
  }
  const Borrowed<CombatantList> enemies;
  TargetUtils::FindEnemySingleTargets(*execInfo.actor, *execInfo.targetList, *enemies);
  if (!enemies->empty())
    targets.push_back((*enemies)[Random::Range(0, static_cast<int32_t>(enemies->size()))]);
}

AbilityHistory CombatAbility::NewHistory() const {
  return {.choreographyId = ChoreographyId, .abilityType = Type, .ability = shared_from_this()};
}

// Percentages are taken of the ability's own value and of the actor's stats, never of the running sum.
CombatAbility::Strength CombatAbility::ProcessModifiers(const RuleList<Modifier>& moveMods,
                                                        MoveExecutionInfo& execInfo, HeroStat stat,
                                                        float statValue) const {
  Strength strength{.statValue = statValue};
  const float critChance = execInfo.actor->GetStat(HeroStat::CriticalChance, true);
  const float critDamage = execInfo.actor->GetStat(HeroStat::CriticalDamage, true);
  for (const RuleList<Modifier>* modifiers : {&moveMods, &Modifiers}) {
    for (const auto& modifier : *modifiers) {
      const auto* bonus = dynamic_cast<const StatModifier*>(modifier.get());
      if (!bonus || !bonus->CanApply(execInfo)) continue;
      const float value = bonus->GetValue(execInfo);
      const auto score = [&](float base) {
        return CombatUtils::GetCalculatedScore(bonus->ScoringType, value, base);
      };
      if (bonus->Stat == stat) {
        strength.statValue += score(statValue);
      } else if (bonus->Stat == HeroStat::CriticalDamage) {
        strength.critDamage += score(critDamage);
      } else if (bonus->Stat == HeroStat::CriticalChance) {
        strength.critChance += score(critChance);
      }
    }
  }
  return strength;
}

void CombatAbility::Record(AbilityHistory& history, ExecutionHistory reached,
                           const CombatantInstance& target) {
  reached.targetId = target.Id();
  history.executionList.push_back(std::move(reached));
}

bool CombatAbility::RollHit(const MoveExecutionInfo& execInfo, const CombatantInstance& target) const {
  return AlwaysHit || CombatUtils::RollAbilityHitChance(*execInfo.actor, execInfo.effectiveHitChance, target);
}

AbilityHistory CombatAbility::ApplyDeath(CombatantInstance& target) const {
  ExecutionHistory death{.value = 1, .targetId = target.Id()};
  if (target.IsImmuneToEffect(BattleManager::ImmunityType::Death)) {
    target.SurviveDeath();
    death.executionResult = AbilityExecutionResultType::PositiveImmune;
  } else {
    target.ReceiveDeath();
  }
  return {.abilityType = "DeathCombatAbility", .ability = shared_from_this(), .executionList = {death}};
}

std::string CombatAbility::Validate(bool validateChildren, bool preDeathActive) const {
  std::string text;
  if (validateChildren) {
    const auto isInvalid = [](const auto& child) { return !child->IsValid(true); };
    if (std::ranges::any_of(Requirements, isInvalid)) text += "• A child requirement is not valid.\n";
    if (std::ranges::any_of(Modifiers, isInvalid)) text += "• A child modifier is not valid.\n";
    if (std::ranges::any_of(
            Abilities, [&](const auto& child) { return !child->Validate(true, preDeathActive).empty(); })) {
      text += "• A child ability is not valid.\n";
    }
  }
  if (preDeathActive && Type == "QueueMoveCombatAbility") {
    text += "• QueueMoveCombatAbility cannot be set as the type for pre-death moves\n";
  }
  if (HitChance <= 0) text += "• Hit Chance must be grater than zero.\n";
  if (ExecutionChance <= 0) text += "• Execution Chance must be grater than zero.\n";
  return text + OnValidate();
}
