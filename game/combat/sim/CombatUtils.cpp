#include "game/combat/sim/CombatUtils.h"

#include "engine/base/Random.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/CombatAbility.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/StatPrototype.h"

namespace {

// A mitigation of 1 or more divides the damage. A lower one only weakens the defense.
int32_t CalculateDamage(float attack, float defense, float mitigation, float value) {
  const float base = attack * attack + attack * attack;
  if (base == 0) return 0;
  return FloorToPoints(mitigation >= 1 ? base / (attack + defense) * (value / mitigation)
                                       : base / (attack + defense * mitigation) * value);
}

// What each ability of the history did to the combatant.
std::vector<CombatantExecutionResultSnapshot> ResultsFor(const CombatantInstance& combatant,
                                                         const MoveHistory& history) {
  const MoveData& moves = combatant.Battle().Moves();
  const CombatAbility* root = history.move ? history.move->FirstAbility() : nullptr;
  const Borrowed<std::vector<CombatantExecutionResultSnapshot>> results;
  for (const AbilityHistory& ability : history.abilityHistoryList) {
    for (const ExecutionHistory& execution : ability.executionList) {
      if (execution.targetId != combatant.Id()) continue;
      results->push_back(
          {.Value = execution.value,
           .AbilityType = ability.abilityType,
           .ChoreographyText = ability.ability->GetChoreographyText(moves),
           .ChoreographyTextColorConfigName = ability.ability->GetChoreographyTextColorConfigName(moves),
           .isRootAbility = ability.ability.get() == root,
           .ExecutionResult = execution.executionResult});
    }
  }
  return *results;
}

int32_t Roll(BattleModel& battle) {
  return battle.Random().Range(CombatAbility::MinHitChance, CombatAbility::MaxHitChance);
}

}  // namespace

float CombatUtils::GetCalculatedScore(StatScoringType scoringType, float scoringValue, float statValue) {
  switch (scoringType) {
    case StatScoringType::Flat:
      return scoringValue;
    case StatScoringType::Percent:
      return scoringValue * 0.01f * statValue;
    default:
      return 0;
  }
}

int32_t CombatUtils::DetermineDamageV2(const CombatantInstance& attacker, const CombatantInstance& defender,
                                       HeroStat stat, float value) {
  if (stat == HeroStat::HP) return std::max(CalculateTrueDamage(defender, value), 0);
  auto damage =
      static_cast<float>(stat == HeroStat::AtkMod ? CalculatePhysicalDamage(attacker, defender, value)
                                                  : CalculateSpecialDamage(attacker, defender, value));
  switch (GetMatchupAttackSeverity(attacker, defender)) {
    case AttackSeverity::Weak:
      damage -= damage * defender.GetStat(HeroStat::AffinityDefense, true);
      break;
    case AttackSeverity::Strong:
      damage += damage * attacker.GetStat(HeroStat::AffinityPower, true);
      break;
    case AttackSeverity::Normal:
      break;
  }
  return std::max(FloorToPoints(damage), 0);
}

int32_t CombatUtils::CalculatePhysicalDamage(const CombatantInstance& attacker,
                                             const CombatantInstance& defender, float value) {
  return CalculateDamage(attacker.GetStat(HeroStat::Strength, true),
                         defender.GetStat(HeroStat::Agility, true), defender.GetStat(HeroStat::DRMod, true),
                         value);
}

int32_t CombatUtils::CalculateSpecialDamage(const CombatantInstance& attacker,
                                            const CombatantInstance& defender, float value) {
  return CalculateDamage(attacker.GetStat(HeroStat::Intelligence, true),
                         defender.GetStat(HeroStat::Intelligence, true),
                         defender.GetStat(HeroStat::Resistance, true), value);
}

int32_t CombatUtils::CalculateTrueDamage(const CombatantInstance& defender, float value) {
  return FloorToPoints(static_cast<float>(defender.GetMaxHPAsInt()) * value / 100.0f);
}

int32_t CombatUtils::DetermineCriticalHitDamage(const CombatantInstance& combatant, int32_t damage,
                                                float bonus) {
  const float factor = combatant.GetStat(HeroStat::CriticalDamage, true) + bonus;
  return std::max(FloorToPoints(static_cast<float>(damage) * factor), 0);
}

int32_t CombatUtils::CalculateHealScoreV2(const CombatantInstance& healer, const CombatantInstance& target,
                                          HeroStat stat, float value) {
  const auto amount = [&]() -> float {
    switch (stat) {
      case HeroStat::Intelligence:
        return value * healer.GetStat(HeroStat::HealMod, true);
      case HeroStat::HP:
        return static_cast<float>(CalculateTrueDamage(target, value));
      case HeroStat::HealMod:
        return healer.GetStat(HeroStat::Intelligence, true) * value;
      default:
        return healer.GetStat(HeroStat::Intelligence, true) * healer.GetStat(HeroStat::HealMod, true);
    }
  };
  return std::max(FloorToPoints(amount()), 1);
}

std::optional<AttackSeverity> CombatUtils::FindMatchup(const CombatantInstance& attacker,
                                                       const CombatantInstance& defender) {
  const auto& matchups = attacker.Battle().GlobalConfig().attackMatchups;
  const auto row = std::ranges::find(matchups, attacker.DamageType(), &Matchup::attacker);
  if (row == matchups.end()) return std::nullopt;
  const auto severity = row->severity.find(defender.DamageType());
  return severity == row->severity.end() ? std::nullopt : std::optional(severity->second);
}

AttackSeverity CombatUtils::GetMatchupAttackSeverity(const BattleModel& battle, std::string_view attackerId,
                                                     std::string_view defenderId) {
  const CombatantInstance* attacker = battle.GetCombatantInstance(attackerId);
  const CombatantInstance* defender = battle.GetCombatantInstance(defenderId);
  if (attacker && defender) return GetMatchupAttackSeverity(*attacker, *defender);
  LoggingManager::LogError("GetMatchupAttackSeverity: Attacker or Defender is null");
  return AttackSeverity::Normal;
}

AttackSeverity CombatUtils::GetMatchupAttackSeverity(const CombatantInstance& attacker,
                                                     const CombatantInstance& defender) {
  return FindMatchup(attacker, defender).value_or(AttackSeverity::Normal);
}

float CombatUtils::GetMatchupAttackModifier(const CombatantInstance& attacker,
                                            const CombatantInstance& defender) {
  const auto& bonuses = attacker.Battle().GlobalConfig().matchupBonuses;
  const auto bonus = bonuses.find(GetMatchupAttackSeverity(attacker, defender));
  return bonus == bonuses.end() ? 0 : bonus->second;
}

bool CombatUtils::RollAbilityExecutionChance(BattleModel& battle, float executionChance) {
  return static_cast<float>(Roll(battle)) < executionChance;
}

bool CombatUtils::RollAbilityHitChance(const CombatantInstance& combatant, float effectiveHitChance,
                                       const CombatantInstance& target) {
  const auto roll = static_cast<float>(Roll(combatant.Battle()));
  if (target.FactionID() == combatant.FactionID()) return roll < effectiveHitChance;
  const float aim = combatant.GetStat(HeroStat::HitChanceMod, true) + -100.0f + effectiveHitChance;
  return roll < aim - target.GetStat(HeroStat::Evasion, true);
}

bool CombatUtils::RollCriticalHitChance(const CombatantInstance& combatant, float bonus) {
  const auto roll = static_cast<float>(Roll(combatant.Battle()));
  return roll < combatant.GetStat(HeroStat::CriticalChance, true) + bonus;
}

CombatantInstance* CombatUtils::PickByBattleChance(const CombatantList& combatants) {
  if (combatants.empty()) return nullptr;
  return combatants[combatants.front()->Battle().Random().Range(0, static_cast<int32_t>(combatants.size()))];
}

CombatantInstance* CombatUtils::PickByGeneralChance(const CombatantList& combatants) {
  return combatants.empty() ? nullptr : combatants[Random::Range(0, static_cast<int32_t>(combatants.size()))];
}

void CombatUtils::GetConditionalCombatantStat(const CombatantInstance& combatant, HeroStat stat,
                                              float& current, float& maximum) {
  switch (stat) {
    case HeroStat::Strength:
    case HeroStat::AtkMod:
    case HeroStat::Agility:
    case HeroStat::DRMod:
    case HeroStat::HealMod:
      current += combatant.GetStat(stat, true);
      maximum += combatant.GetBaseStat(stat);
      break;
    case HeroStat::Stamina:
    case HeroStat::Empower:
      current += combatant.GetStat(stat, true);
      maximum += combatant.GetStat(stat, true);
      break;
    case HeroStat::HP:
      current += static_cast<float>(combatant.CurrentHealth());
      maximum += static_cast<float>(combatant.GetMaxHPAsInt());
      break;
    case HeroStat::Turn:
      current += combatant.CurrentSpeed();
      maximum += combatant.MaxSpeed();
      break;
    case HeroStat::ShieldHP:
      current += static_cast<float>(combatant.Shields());
      break;
    default:
      break;
  }
}

bool CombatUtils::CheckStatValues(float current, float maximum, StatScoringType scoringType,
                                  ConditionalOperationType operation, float testValue) {
  switch (scoringType) {
    case StatScoringType::Percent:
      return CheckConditionalValue(current / maximum * 100, testValue, operation);
    case StatScoringType::Flat:
      return CheckConditionalValue(current, testValue, operation);
    default:
      return CheckConditionalValue(0, 0, operation);
  }
}

bool CombatUtils::CheckConditionalValue(float value, float testValue, ConditionalOperationType operation) {
  switch (operation) {
    case ConditionalOperationType::Equal:
      return value == testValue;
    case ConditionalOperationType::Higher:
      return value > testValue;
    case ConditionalOperationType::Lower:
      return value < testValue;
    case ConditionalOperationType::HigherOrEqual:
      return value >= testValue;
    case ConditionalOperationType::LowerOrEqual:
      return value <= testValue;
    case ConditionalOperationType::NotEqual:
      return value != testValue;
    default:
      return false;
  }
}

bool CombatUtils::CheckForValidMoveInstigator(const MoveExecutionInfo& execInfo,
                                              MoveInstigatorType instigatorType) {
  const CombatantInstance* instigator = execInfo.instigator;
  if (!instigator) return instigatorType == MoveInstigatorType::All;
  const bool sameSide = instigator->FactionID() == execInfo.owner->FactionID();
  switch (instigatorType) {
    case MoveInstigatorType::Self:
      return instigator == execInfo.owner;
    case MoveInstigatorType::Team:
      return sameSide;
    case MoveInstigatorType::Teammate:
      return sameSide && instigator != execInfo.owner;
    case MoveInstigatorType::EnemyTeam:
      return !sameSide;
    default:
      return true;
  }
}

int32_t CombatUtils::GetPowerFromStatsV2(const ProtoDBManager& protoDB, const PowerStats& stats) {
  const std::pair<HeroStat, float> parts[] = {{HeroStat::Strength, stats.strength},
                                              {HeroStat::Agility, stats.agility},
                                              {HeroStat::Stamina, stats.stamina},
                                              {HeroStat::Intelligence, stats.intelligence},
                                              {HeroStat::CriticalDamage, stats.criticalDamage},
                                              {HeroStat::CriticalChance, stats.criticalChance},
                                              {HeroStat::AffinityPower, stats.affinityPower},
                                              {HeroStat::AffinityDefense, stats.affinityDefense},
                                              {HeroStat::Speed, stats.speed}};
  float power = 0;
  for (const auto& [stat, value] : parts) {
    const std::shared_ptr<const StatPrototype> record = GetPrototypeFromHeroStat(protoDB, stat);
    if (record) power += (value - record->PowerScoreOffset) * record->PowerScoreMultiplier;
  }
  return RoundToPoints(power);
}

std::shared_ptr<const StatPrototype> CombatUtils::GetPrototypeFromHeroStat(const ProtoDBManager& protoDB,
                                                                           HeroStat stat) {
  static const std::map<HeroStat, std::string_view> ids{
      {HeroStat::Strength, "proto_stat_strength"},
      {HeroStat::AtkMod, "proto_stat_physicaldamage"},
      {HeroStat::SpcMod, "proto_stat_specialdamage"},
      {HeroStat::Agility, "proto_stat_agility"},
      {HeroStat::DRMod, "proto_stat_defense"},
      {HeroStat::Stamina, "proto_stat_stamina"},
      {HeroStat::Intelligence, "proto_stat_intelligence"},
      {HeroStat::HP, "proto_stat_hp"},
      {HeroStat::Resistance, "proto_stat_resistance"},
      {HeroStat::CriticalChance, "proto_stat_criticalchance"},
      {HeroStat::CriticalDamage, "proto_stat_criticaldamage"},
      {HeroStat::Evasion, "proto_stat_evasion"},
      {HeroStat::Speed, "proto_stat_speed"},
      {HeroStat::AffinityPower, "proto_stat_affinitypower"},
      {HeroStat::AffinityDefense, "proto_stat_affinityresistance"},
      {HeroStat::ShieldHP, "proto_stat_shield"}};
  const auto id = ids.find(stat);
  return id == ids.end() ? nullptr : protoDB.GetPrototype<StatPrototype>(id->second);
}

void CombatUtils::AddCombatantSnapshotsToHistory(MoveHistory& history, const CombatantList& combatants,
                                                 bool ignoreSnapshot) {
  const Borrowed<CombatantList> reached;
  for (const AbilityHistory& ability : history.abilityHistoryList) {
    for (const ExecutionHistory& execution : ability.executionList) {
      AddOnce(*reached, FindById(combatants, execution.targetId));
    }
  }
  history.combatantSnapshots.clear();
  history.combatantSnapshots.reserve(reached->size());
  for (const CombatantInstance* combatant : *reached) {
    history.combatantSnapshots.push_back(combatant->TakeSnapshot(ignoreSnapshot));
    history.combatantSnapshots.back().AbilityExecutionResults = ResultsFor(*combatant, history);
  }
}
