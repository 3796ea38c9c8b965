#pragma once

#include "game/cellar/BattleWords.h"
#include "game/cellar/HeroStat.h"
#include "game/combat/sim/MoveExecutionInfo.h"

class BattleModel;
class Object;
class ProtoDBManager;
class StatPrototype;
enum class AttackSeverity : int32_t;
enum class CombatAbilityType : int32_t;

// Which performers on a side a step of a choreography is for, numbered as on the attackers' side.
JSON_ENUM(ChoreoTargetPosition, All, One, Two, Three, Four);

// The calculations of a battle, with 32-bit floats that are rounded down to points of damage and healing.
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

  // --- who is strong against whom. Nobody is if the configuration does not say so.
  static std::optional<AttackSeverity> FindMatchup(const CombatantInstance& attacker,
                                                   const CombatantInstance& defender);
  static AttackSeverity GetMatchupAttackSeverity(const BattleModel& battle, std::string_view attackerId,
                                                 std::string_view defenderId);
  static AttackSeverity GetMatchupAttackSeverity(const CombatantInstance& attacker,
                                                 const CombatantInstance& defender);
  static float GetMatchupAttackModifier(const CombatantInstance& attacker, const CombatantInstance& defender);

  // --- rolls. Each uses one of the battle's random numbers, from 0 to 99, whatever the chance is.
  static bool RollAbilityExecutionChance(BattleModel& battle, float executionChance);
  static bool RollAbilityHitChance(const CombatantInstance& combatant, float effectiveHitChance,
                                   const CombatantInstance& target);
  static bool RollCriticalHitChance(const CombatantInstance& combatant, float bonus);

  // --- picks one of a list, with the battle's random numbers or with the general ones. For an empty list
  // they return null, and use no random number.
  static CombatantInstance* PickByBattleChance(const CombatantList& combatants);
  static CombatantInstance* PickByGeneralChance(const CombatantList& combatants);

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

  // --- for the view (battle/hud/CombatUtilsView.cpp)
  // Adds the present state of everybody whom the abilities of the history reached.
  static void AddCombatantSnapshotsToHistory(MoveHistory& history, const CombatantList& combatants,
                                             bool ignoreSnapshot);
  // Effects with an order of their own come last, the highest first.
  static void GetStatusEffectListUISorted(std::vector<StatusEffectSnapshot>& effects);
  static bool CombatAbilityTypeUsesCharacterTinting(CombatAbilityType type);
  // Attaches a bar or a text to a figure. Returns a handle to detach it, or -1 in a scene without floaters.
  static int32_t AttachToHealthModelNode(const Ref<Object>& model, const Ref<Object>& floater);
  // Defenders count from the other end.
  static bool AppliesToPerformerPosition(int32_t positionIndex, ChoreoTargetPosition position,
                                         int32_t sourceFaction);
};
