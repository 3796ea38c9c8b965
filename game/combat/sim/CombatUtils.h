#pragma once

#include "game/battle/BattleManager.h"
#include "game/combat/sim/MoveExecutionInfo.h"
#include "game/data/HeroStat.h"

class BattleModel;
class ProtoDBManager;
class StatPrototype;
enum class AttackSeverity : int32_t;

// The numbers of the battle: 32-bit floats, rounded down where damage and healing become points.
class CombatUtils {
 public:
  static float GetCalculatedScore(StatScoringType scoringType, float scoringValue, float statValue);

  // --- damage and healing. The stat chooses the formula.
  static int32_t DetermineDamageV2(const CombatantInstance& attacker, const CombatantInstance& defender,
                                   HeroStat stat, float value);
  static int32_t CalculatePhysicalDamage(const CombatantInstance& attacker, const CombatantInstance& defender,
                                         float value);
  static int32_t CalculateSpecialDamage(const CombatantInstance& attacker, const CombatantInstance& defender,
                                        float value);
  static int32_t CalculateTrueDamage(const CombatantInstance& defender, float value);
  static int32_t DetermineCriticalHitDamage(const CombatantInstance& combatant, int32_t damage, float bonus);
  static int32_t CalculateHealScoreV2(const CombatantInstance& healer, const CombatantInstance& target,
                                      HeroStat stat, float value);

  // --- who is strong against whom
  static AttackSeverity GetMatchupAttackSeverity(const CombatantInstance& attacker,
                                                 const CombatantInstance& defender);
  static float GetMatchupAttackModifier(const CombatantInstance& attacker, const CombatantInstance& defender);

  // --- rolls. Each draws one number from 0 to 99 from the battle's generator, whatever the chance.
  static bool RollAbilityExecutionChance(BattleModel& battle, float executionChance);
  static bool RollAbilityHitChance(const CombatantInstance& combatant, float effectiveHitChance,
                                   const CombatantInstance& target);
  static bool RollCriticalHitChance(const CombatantInstance& combatant, float bonus);

  // --- requirements
  static void GetConditionalCombatantStat(const CombatantInstance& combatant, HeroStat stat, float& current,
                                          float& maximum);
  static bool CheckStatValues(float current, float maximum, StatScoringType scoringType,
                              ConditionalOperationType operation, float testValue);
  static bool CheckConditionalValue(float value, float testValue, ConditionalOperationType operation);
  static bool CheckForValidMoveInstigator(const MoveExecutionInfo& execInfo,
                                          MoveInstigatorType instigatorType);

  // --- a hero's power
  struct PowerStats {
    float strength, agility, stamina, intelligence, criticalDamage, criticalChance, affinityPower,
        affinityDefense, speed;
  };
  static int32_t GetPowerFromStatsV2(const ProtoDBManager& protoDB, const PowerStats& stats);
  // Null for a stat without a record.
  static std::shared_ptr<const StatPrototype> GetPrototypeFromHeroStat(const ProtoDBManager& protoDB,
                                                                       HeroStat stat);

  // --- for the view
  // Records everybody whom the abilities of the history reached, as they are now.
  static void AddCombatantSnapshotsToHistory(MoveHistory& history, const CombatantList& combatants,
                                             bool ignoreSnapshot);
  // What has an order of its own comes last, the highest first.
  static void GetStatusEffectListUISorted(std::vector<StatusEffectSnapshot>& effects);
};
