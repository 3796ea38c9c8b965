#include "game/combat/rules/DamageCombatAbility.h"

#include "game/combat/rules/CharacterModifier.h"
#include "game/combat/rules/StatModifier.h"
#include "game/combat/rules/StatusModifiers.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<DamageCombatAbility> registered;

void DamageCombatAbility::Describe(::Type<DamageCombatAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(DamageCombatAbility, StatValue, ScoringType, StatModifier, BypassShields);
}

void DamageCombatAbility::OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                                    AbilityHistoryList& results) const {
  CombatantInstance& actor = *execInfo.actor;
  BattleModel& battle = actor.Battle();
  const Strength strength = ProcessModifiers(moveMods, execInfo, StatModifier, StatValue);

  const Borrowed<CombatantList> targets;
  FindTargets(execInfo, *targets);
  std::erase_if(*targets, [](const CombatantInstance* target) { return target->IsDead(); });

  const int32_t preDeathDepth = battle.GetPreDeathDepth();
  battle.IncreasePreDeathQueueDepth();

  const float attackerStat = actor.GetStat(StatModifier, true);
  Reach(*targets, execInfo, results,
        [&](CombatantInstance& target) { return Strike(target, strength, attackerStat, execInfo); });
  if (!targets->empty()) SettleDeaths(*targets, execInfo, preDeathDepth, results);
}

// The last entry in `results` is that of the blows. The deaths are added after it.
void DamageCombatAbility::SettleDeaths(const CombatantList& targets, MoveExecutionInfo& execInfo,
                                       int32_t preDeathDepth, AbilityHistoryList& results) const {
  const size_t blows = results.size() - 1;
  for (size_t i = 0; i < targets.size(); ++i) {
    CombatantInstance& target = *targets[i];
    if (target.HasHealthLeft() || target.IsUsingPredeath()) continue;
    if (target.IsImmuneToEffect(BattleWords::ImmunityType::Death)) {
      target.SurviveDeath();
      results[blows].executionList[i].executionResult = AbilityExecutionResultType::PositiveImmune;
    } else if (!target.ActivatePreDeathMoves(execInfo, preDeathDepth)) {
      results.push_back(ApplyDeath(target));
    }
  }
}

ExecutionHistory DamageCombatAbility::Strike(CombatantInstance& target, const Strength& strength,
                                             float attackerStat, MoveExecutionInfo& execInfo) const {
  CombatantInstance& actor = *execInfo.actor;
  const bool isTrueDamage = StatModifier == HeroStat::HP;
  const float value = isTrueDamage
                          ? strength.statValue
                          : CombatUtils::GetCalculatedScore(ScoringType, strength.statValue, attackerStat);
  int32_t damage = CombatUtils::DetermineDamageV2(actor, target, StatModifier, value);
  auto result = AbilityExecutionResultType::Hit;

  if (!isTrueDamage && damage != 0 && !target.IsImmuneToEffect(BattleWords::ImmunityType::Critical) &&
      CombatUtils::RollCriticalHitChance(actor, strength.critChance)) {
    damage = CombatUtils::DetermineCriticalHitDamage(actor, damage, strength.critDamage);
    result = AbilityExecutionResultType::CriticalHit;
  }

  if (target.IsImmuneToEffect(BattleWords::ImmunityType::Damage)) {
    if (const auto awareness = target.GetModifierType<AwarenessModifier>()) target.RemoveModifier(awareness);
    damage = 0;
    result = AbilityExecutionResultType::PositiveImmune;
  }

  const bool hurt = target.ReceiveDamage(damage, GetBypassShieldValue(execInfo));
  if (!hurt && result == AbilityExecutionResultType::CriticalHit) result = AbilityExecutionResultType::Hit;
  return {result, damage};
}

// The last modifier that applies decides.
bool DamageCombatAbility::GetBypassShieldValue(MoveExecutionInfo& execInfo) const {
  bool bypass = BypassShields;
  for (const auto& modifier : Modifiers) {
    const auto* ignoring = dynamic_cast<const IgnoreShieldModifier*>(modifier.get());
    if (ignoring && ignoring->CanApply(execInfo)) bypass = ignoring->Value;
  }
  return bypass;
}

std::string DamageCombatAbility::OnValidate() const {
  std::string text;
  const bool isTrueDamage = StatModifier == HeroStat::HP;
  if (!isTrueDamage && StatModifier != HeroStat::AtkMod && StatModifier != HeroStat::SpcMod) {
    text += "• Stat modifier must be AtkMod, SpcMod or HP.\n";
  }
  if (isTrueDamage && ScoringType != StatScoringType::Percent) {
    text += "• Scoring Type must be Percent when applying True Damage (HP).\n";
  }
  if (isTrueDamage && (StatValue <= 0 || StatValue > 100)) text += "• Stat Value must be between 1 and 100\n";
  return text;
}

std::string DamageCombatAbility::GetDescription() const {
  return DescribeRule(Type, TargetType, StatModifier, StatValue, ScoringType);
}
