#include "game/combat/rules/CombatAbility.h"

#include "game/combat/rules/MarkerAbilities.h"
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

void Json::FieldOf<AbilityTypeName>::Read(AbilityTypeName& field, const Value& value, Reading& reading) {
  FieldOf<std::string>::Read(field, value, reading);
  // These appear in histories, but never in records.
  constexpr std::string_view markers[] = {DeathCombatAbility::TypeID, DeathCheckAbility::TypeID,
                                          ExpireStatusEffectAbility::TypeID};
  const std::string_view name = field;
  if (!name.empty() && std::ranges::find(markers, name) == std::end(markers))
    FindKind<CombatAbility>(name, reading);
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
  ForEachThatApplies<ExecutionChanceModifier>(moveMods, execInfo, [&](const ExecutionChanceModifier& added) {
    chance += CombatUtils::GetCalculatedScore(added.ScoringType, added.Value, ExecutionChance);
  });
  return std::clamp<float>(chance, MinHitChance, MaxHitChance);
}

// May be below 0 or above 100, because evasion and the like are still subtracted.
float CombatAbility::CalculateHitChance(const RuleList<Modifier>& moveMods,
                                        MoveExecutionInfo& execInfo) const {
  float chance = HitChance;
  ForEachThatApplies<StatModifier>(moveMods, execInfo, [&](const StatModifier& added) {
    const float value = added.GetValue(execInfo);  // for any stat: its children may use random numbers
    if (added.Stat != HeroStat::HitChanceMod) return;
    chance += CombatUtils::GetCalculatedScore(added.ScoringType, value, HitChance);
  });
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

// A random enemy is chosen like a single one: taunts attract the blow, and invisibility averts it. This uses
// the general random numbers, not those of the battle.
void CombatAbility::FindTargets(MoveExecutionInfo& execInfo, CombatantList& targets) const {
  if (TargetType != AbilityTargetType::EnemyRandom || execInfo.actor->HasTrueSight()) {
    return GetAffectedTargets(execInfo, targets);
  }
  const Borrowed<CombatantList> enemies;
  TargetUtils::FindEnemySingleTargets(*execInfo.actor, *execInfo.targetList, *enemies);
  AddOnce(targets, CombatUtils::PickByGeneralChance(*enemies));
}

void CombatAbility::FindNormalTargets(MoveExecutionInfo& execInfo, CombatantList& targets) const {
  FindTargets(execInfo, targets);
  std::erase_if(targets, std::mem_fn(&CombatantInstance::CanNotBeTargetedByNormalCombatAbility));
}

AbilityHistory CombatAbility::NewHistory(size_t targets) const {
  AbilityHistory history{
      .choreographyId = ChoreographyId, .abilityType = Type, .ability = shared_from_this()};
  history.executionList.reserve(targets);
  return history;
}

void CombatAbility::ReachWith(int32_t value, const CombatantList& targets, MoveExecutionInfo& execInfo,
                              AbilityHistoryList& results) const {
  Reach(targets, execInfo, results, [value](CombatantInstance&) { return ExecutionHistory{.value = value}; });
}

// Percentages refer to the ability's own value and to the actor's stats, never to the running total.
CombatAbility::Strength CombatAbility::ProcessModifiers(const RuleList<Modifier>& moveMods,
                                                        MoveExecutionInfo& execInfo, HeroStat stat,
                                                        float statValue) const {
  Strength strength{.statValue = statValue};
  const float critChance = execInfo.actor->GetStat(HeroStat::CriticalChance, true);
  const float critDamage = execInfo.actor->GetStat(HeroStat::CriticalDamage, true);
  ForEachThatApplies<StatModifier>(moveMods, execInfo, [&](const StatModifier& bonus) {
    const float value = bonus.GetValue(execInfo);
    const auto score = [&](float base) {
      return CombatUtils::GetCalculatedScore(bonus.ScoringType, value, base);
    };
    if (bonus.Stat == stat) {
      strength.statValue += score(statValue);
    } else if (bonus.Stat == HeroStat::CriticalDamage) {
      strength.critDamage += score(critDamage);
    } else if (bonus.Stat == HeroStat::CriticalChance) {
      strength.critChance += score(critChance);
    }
  });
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
  return target.ApplyDeath(shared_from_this());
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
