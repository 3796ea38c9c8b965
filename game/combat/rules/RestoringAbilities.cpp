#include "game/combat/rules/RestoringAbilities.h"

#include "game/combat/rules/StatModifier.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<HealCombatAbility> registeredHeal;
static const Json::Registered<ReviveCombatAbility> registeredRevive;
static const Json::Registered<AddShieldAbility> registeredShield;

// --- healing

void HealCombatAbility::Describe(::Type<HealCombatAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(HealCombatAbility, StatValue, ScoringType, Overheals, StatModifier);
}

void HealCombatAbility::OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                                  AbilityHistoryList& results) const {
  const Strength strength = ProcessModifiers(moveMods, execInfo, StatModifier, StatValue);
  const Borrowed<CombatantList> targets;
  FindTargets(execInfo, *targets);
  // A last move may save a combatant that has fallen, but has not died yet.
  const bool reachesDying = execInfo.executionType == MoveExecutionType::PreDeath;
  std::erase_if(*targets, [&](const CombatantInstance* target) {
    return target->IsFullyDead() || (!reachesDying && target->IsDead());
  });

  const CombatantInstance& actor = *execInfo.actor;
  const float healerStat = actor.GetStat(StatModifier, true);
  const bool isTrueHeal = StatModifier == HeroStat::HP;
  const float value = isTrueHeal
                          ? strength.statValue
                          : CombatUtils::GetCalculatedScore(ScoringType, strength.statValue, healerStat);
  Reach(*targets, execInfo, results, [&](CombatantInstance& target) -> ExecutionHistory {
    int32_t amount = CombatUtils::CalculateHealScoreV2(actor, target, StatModifier, value);
    auto result = AbilityExecutionResultType::Hit;
    if (!isTrueHeal && CombatUtils::RollCriticalHitChance(actor, strength.critChance)) {
      amount = CombatUtils::DetermineCriticalHitDamage(actor, amount, strength.critDamage);
      result = AbilityExecutionResultType::CriticalHit;
    }
    if (target.IsImmuneToEffect(BattleWords::ImmunityType::Healing)) {
      amount = 0;
      result = AbilityExecutionResultType::NegativeImmune;
    }
    const bool healed = target.ReceiveHealing(amount, Overheals);
    if (!healed && result == AbilityExecutionResultType::CriticalHit) {
      result = AbilityExecutionResultType::Hit;
    }
    return {result, amount};
  });
}

std::string HealCombatAbility::OnValidate() const {
  std::string text;
  const bool isTrueHeal = StatModifier == HeroStat::HP;
  if (!isTrueHeal && StatModifier != HeroStat::Intelligence && StatModifier != HeroStat::HealMod) {
    text += "• Stat modifier must be Intelligence, HealMod or HP.\n";
  }
  if (isTrueHeal && ScoringType != StatScoringType::Percent) {
    text += "• Scoring Type must be Percent when applying True Heal (HP).\n";
  }
  if (isTrueHeal && (StatValue < 0 || StatValue > 100)) text += "• Stat Value must be between 1 and 100\n";
  return text;
}

std::string HealCombatAbility::GetDescription() const {
  return DescribeRule(Type, TargetType, StatModifier, StatValue, ScoringType) +
         (Overheals ? "Overheals " : "");
}

// --- reviving

// As for true damage and true healing, the division comes last. A float cannot store 0.01 exactly, so
// multiplying by it would turn 30 percent of 1000 into 299.
static int32_t RevivedHealth(StatScoringType scoringType, float value, float stat) {
  if (scoringType == StatScoringType::Percent) return FloorToPoints(stat * value / 100.0f);
  return FloorToPoints(CombatUtils::GetCalculatedScore(scoringType, value, stat));
}

void ReviveCombatAbility::Describe(::Type<ReviveCombatAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(ReviveCombatAbility, StatValue, ScoringType, StatModifier);
}

void ReviveCombatAbility::OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                                    AbilityHistoryList& results) const {
  float statValue = StatValue;
  for (const RuleList<Modifier>* modifiers : {&moveMods, &Modifiers}) {
    for (const auto& modifier : *modifiers) {
      const auto* bonus = dynamic_cast<const ::StatModifier*>(modifier.get());
      // The value is added as it is, whatever the scoring type of the bonus.
      if (bonus && bonus->Stat == StatModifier && bonus->CanApply(execInfo)) {
        statValue += bonus->GetValue(execInfo);
      }
    }
  }
  const Borrowed<CombatantList> targets;
  FindTargets(execInfo, *targets);
  std::erase_if(*targets, [](const CombatantInstance* target) { return !target->IsDead(); });
  Reach(*targets, execInfo, results, [&](CombatantInstance& target) -> ExecutionHistory {
    if (!target.Revivable()) return {AbilityExecutionResultType::NegativeImmune, 0};
    const int32_t amount = RevivedHealth(ScoringType, statValue, target.GetStat(StatModifier, true));
    target.ReceiveRevive(amount);
    return {AbilityExecutionResultType::Hit, amount};
  });
}

std::string ReviveCombatAbility::OnValidate() const {
  return StatModifier == HeroStat::HP ? "" : "• Stat modifier must be HP.\n";
}

std::string ReviveCombatAbility::GetDescription() const {
  return Type + "</b> " + DescribeSetting(TargetType) + " ";
}

// --- shields

void AddShieldAbility::Describe(::Type<AddShieldAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(AddShieldAbility, StatValue, ScoringType);
}

void AddShieldAbility::OnExecute(const RuleList<Modifier>&, MoveExecutionInfo& execInfo,
                                 AbilityHistoryList& results) const {
  const Borrowed<CombatantList> targets;
  FindTargets(execInfo, *targets);
  std::erase_if(*targets, [](const CombatantInstance* target) { return target->IsDead(); });
  Reach(*targets, execInfo, results, [&](CombatantInstance& target) -> ExecutionHistory {
    const float shielding = CombatUtils::GetCalculatedScore(
        ScoringType, StatValue, static_cast<float>(target.GetMaxHPWithGearAsInt()));
    return {AbilityExecutionResultType::Hit, target.AddShields(RoundToPoints(shielding))};
  });
}

std::string AddShieldAbility::GetDescription() const {
  return DescribeRule(Type, TargetType, StatValue, ScoringType);
}
