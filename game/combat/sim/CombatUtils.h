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

// Which of the performers on a side a step of a choreography is for, as the attackers count them.
JSON_ENUM(ChoreoTargetPosition, All, One, Two, Three, Four);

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

  // --- who is strong against whom. Where the configuration does not tell, nobody is.
  static std::optional<AttackSeverity> FindMatchup(const CombatantInstance& attacker,
                                                   const CombatantInstance& defender);
  static AttackSeverity GetMatchupAttackSeverity(const BattleModel& battle, std::string_view attackerId,
                                                 std::string_view defenderId);
  static AttackSeverity GetMatchupAttackSeverity(const CombatantInstance& attacker,
                                                 const CombatantInstance& defender);
  static float GetMatchupAttackModifier(const CombatantInstance& attacker, const CombatantInstance& defender);

  // --- rolls. Each draws one number from 0 to 99 from the battle's generator, whatever the chance.
  static bool RollAbilityExecutionChance(BattleModel& battle, float executionChance);
  static bool RollAbilityHitChance(const CombatantInstance& combatant, float effectiveHitChance,
                                   const CombatantInstance& target);
  static bool RollCriticalHitChance(const CombatantInstance& combatant, float bonus);

  // --- one of a list, by the battle's generator or by the general one. Nobody, and no draw, for an empty
  // list.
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
  // Records everybody whom the abilities of the history reached, as they are now.
  static void AddCombatantSnapshotsToHistory(MoveHistory& history, const CombatantList& combatants,
                                             bool ignoreSnapshot);
  // What has an order of its own comes last, the highest first.
  static void GetStatusEffectListUISorted(std::vector<StatusEffectSnapshot>& effects);
  static bool CombatAbilityTypeUsesCharacterTinting(CombatAbilityType type);
  // Hangs a bar or a text over a figure. Gives the handle to unbind it with, -1 in a scene without floaters.
  static int32_t AttachToHealthModelNode(const Ref<Object>& model, const Ref<Object>& floater);
  // The defenders count from the other end.
  static bool AppliesToPerformerPosition(int32_t positionIndex, ChoreoTargetPosition position,
                                         int32_t sourceFaction);
};
