#pragma once

#include "game/cellar/RuleEnums.h"
#include "game/combat/sim/MoveExecutionInfo.h"

class MoveInstance;

// What a step of the AI's search for a target compares, and which score it prefers.
JSON_ENUM(AISearchType, None, Type, DRMod, HitPoints, AtkMod, GearScore, HealMod, StrMod, AgiMod, StaMod,
          Stamina, Buff, Debuff, Immune, CurrentHpPercent);
JSON_ENUM(AIConditionType, None, Advantage, Disadvantage, Highest, Lowest);

struct SearchCondition {
  AISearchType SearchType;
  AIConditionType ConditionType;
};

// Finds possible targets. Every function adds to the list it is given, in the order of the potential targets.
class TargetUtils {
 public:
  static void FindFriendlyTargets(const CombatantInstance& combatant, const CombatantList& potentialTargets,
                                  CombatantList& foundTargets, bool includeSelf);
  // Sorts the living enemies: those who taunt, those who are invisible and do not taunt, and the others.
  static void FindEnemyTargetsPrioritized(const CombatantInstance& attacker,
                                          const CombatantList& potentialTargets, CombatantList& tauntTargets,
                                          CombatantList& normalTargets, CombatantList& invisibleTargets);
  // All living enemies, the taunting ones first, the invisible ones last.
  static void FindEnemyTargets(const CombatantInstance& attacker, const CombatantList& potentialTargets,
                               CombatantList& foundTargets);
  // Enemies that can be a single target: those who taunt; if there are none, those who can be seen; otherwise
  // the invisible ones.
  static void FindEnemySingleTargets(const CombatantInstance& attacker, const CombatantList& potentialTargets,
                                     CombatantList& foundTargets);
  // Enemies, then friends.
  static void GetAllTargets(const CombatantInstance& attacker, const CombatantList& potentialTargets,
                            CombatantList& foundTargets, bool includeSelf);
  static void GetTargetsByTargetType(CombatantInstance& combatant, AbilityTargetType targetType,
                                     const CombatantList& potentialTargets, CombatantList& foundTargets);
  // Whether a target is chosen at all. For some abilities, it follows from what happened before.
  static bool IsChosen(AbilityTargetType targetType);

  // Keeps the dead for a move that begins with a revive, and the living for all others.
  static void FilterAliveTargets(const MoveInstance& move, const CombatantList& potentialTargets,
                                 CombatantList& filteredTargets);
  // The possible targets of the move's first ability.
  static void FindTargetsOf(const MoveInstance& move, CombatantInstance& combatant,
                            const CombatantList& potentialTargets, CombatantList& foundTargets);
  // Removes targets from the list itself.
  static void FilterTargetsByAliveStatus(TargetStatusType status, CombatantList& targets);
  // The targets with the best score, or all of them if they are equal in this step.
  static void FilterTargetsBySearchCondition(const CombatantInstance& combatant,
                                             const SearchCondition& condition,
                                             const CombatantList& potentialTargets,
                                             CombatantList& foundTargets);
};
