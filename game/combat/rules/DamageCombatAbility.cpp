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
  const Borrowed<std::vector<TargetHitInfo>> hits;
  AbilityHistory history = NewHistory();
  for (CombatantInstance* target : *targets) {
    if (!RollHit(execInfo, *target)) {
      history.executionList.push_back(
          {.executionResult = AbilityExecutionResultType::Miss, .targetId = target->Id()});
      continue;
    }
    history.executionList.push_back(Strike(*target, strength, attackerStat, execInfo));
    hits->push_back({target, history.executionList.back().executionResult});
  }

  AbilityHistoryList deaths;
  for (size_t i = 0; i < targets->size(); ++i) {
    CombatantInstance& target = *(*targets)[i];
    if (target.CurrentHealth() > 0 || target.IsUsingPredeath()) continue;
    if (target.IsImmuneToEffect(BattleManager::ImmunityType::Death)) {
      target.SurviveDeath();
      history.executionList[i].executionResult = AbilityExecutionResultType::PositiveImmune;
    } else if (!target.ActivatePreDeathMoves(execInfo, preDeathDepth)) {
      deaths.push_back(ApplyDeath(target));
    }
  }

  execInfo.targetHitList.Push(*hits);
  if (!history.executionList.empty()) results.push_back(std::move(history));
  std::ranges::move(deaths, std::back_inserter(results));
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

  if (!isTrueDamage && damage != 0 && !target.IsImmuneToEffect(BattleManager::ImmunityType::Critical) &&
      CombatUtils::RollCriticalHitChance(actor, strength.critChance)) {
    damage = CombatUtils::DetermineCriticalHitDamage(actor, damage, strength.critDamage);
    result = AbilityExecutionResultType::CriticalHit;
  }

  if (target.IsImmuneToEffect(BattleManager::ImmunityType::Damage)) {
    if (const auto awareness = target.GetModifierType<AwarenessModifier>()) target.RemoveModifier(awareness);
    damage = 0;
    result = AbilityExecutionResultType::PositiveImmune;
  }

  const bool hurt = target.ReceiveDamage(damage, GetBypassShieldValue(execInfo));
  if (!hurt && result == AbilityExecutionResultType::CriticalHit) result = AbilityExecutionResultType::Hit;
  return {result, damage, target.Id()};
}

// The last one that applies decides.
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
  return Type + "</b>: " + std::string(Json::NameOf(TargetType)) + " " +
         std::string(Json::NameOf(StatModifier)) + " " + Json::Value(StatValue).Text() + " " +
         std::string(Json::NameOf(ScoringType)) + " ";
}
