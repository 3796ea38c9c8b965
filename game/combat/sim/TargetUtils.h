#pragma once

#include "game/cellar/RuleEnums.h"
#include "game/combat/sim/MoveExecutionInfo.h"

class MoveInstance;

// What a step of the AI's search for a target looks at, and which of the scores it wants.
JSON_ENUM(AISearchType, None, Type, DRMod, HitPoints, AtkMod, GearScore, HealMod, StrMod, AgiMod, StaMod,
          Stamina, Buff, Debuff, Immune, CurrentHpPercent);
JSON_ENUM(AIConditionType, None, Advantage, Disadvantage, Highest, Lowest);

struct SearchCondition {
  AISearchType SearchType;
  AIConditionType ConditionType;
};

// Who can be aimed at. Every function adds to the list it is given, in the order of the potential targets.
class TargetUtils {
 public:
  static void FindFriendlyTargets(const CombatantInstance& combatant, const CombatantList& potentialTargets,
                                  CombatantList& foundTargets, bool includeSelf);
  // The living enemies: who taunts, who is invisible and does not, and the others.
  static void FindEnemyTargetsPrioritized(const CombatantInstance& attacker,
                                          const CombatantList& potentialTargets, CombatantList& tauntTargets,
                                          CombatantList& normalTargets, CombatantList& invisibleTargets);
  // All living enemies, the taunting ones first, the invisible ones last.
  static void FindEnemyTargets(const CombatantInstance& attacker, const CombatantList& potentialTargets,
                               CombatantList& foundTargets);
  // Those that may be singled out: the taunting ones; if there are none, whoever can be seen; else the
  // others.
  static void FindEnemySingleTargets(const CombatantInstance& attacker, const CombatantList& potentialTargets,
                                     CombatantList& foundTargets);
  // Enemies, then friends.
  static void GetAllTargets(const CombatantInstance& attacker, const CombatantList& potentialTargets,
                            CombatantList& foundTargets, bool includeSelf);
  static void GetTargetsByTargetType(CombatantInstance& combatant, AbilityTargetType targetType,
                                     const CombatantList& potentialTargets, CombatantList& foundTargets);
  // Whether a target is chosen at all: the targets of some abilities follow from what happened before.
  static bool IsChosen(AbilityTargetType targetType);

  // The dead for a move that begins with a revive, the living for every other.
  static void FilterAliveTargets(const MoveInstance& move, const CombatantList& potentialTargets,
                                 CombatantList& filteredTargets);
  // Whom the move's first ability can be aimed at.
  static void FindTargetsOf(const MoveInstance& move, CombatantInstance& combatant,
                            const CombatantList& potentialTargets, CombatantList& foundTargets);
  // Removes in place.
  static void FilterTargetsByAliveStatus(TargetStatusType status, CombatantList& targets);
  // Those with the best score; all, if the step does not tell them apart.
  static void FilterTargetsBySearchCondition(const CombatantInstance& combatant,
                                             const SearchCondition& condition,
                                             const CombatantList& potentialTargets,
                                             CombatantList& foundTargets);
};
