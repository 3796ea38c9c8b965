#pragma once

#include "game/combat/sim/CombatantInstance.h"
#include "game/data/tables/AIProfileData.h"

// Rules out the kinds of moves that an AI cannot, or should not, use in this turn.
class AIMoveCancelFilter {
 public:
  static AIProfileMask BuildAiProfileMask(CombatantInstance& combatant,
                                          const CombatantList& currentCombatants,
                                          const CombatantList& potentialTargets, MoveHistoryList& turnHistory,
                                          const CombatantInstance::MoveEntries& selectableMoves);
  static bool CheckIfMoveTypeShouldBeCanceled(CombatantInstance& combatant,
                                              const CombatantList& currentCombatants,
                                              const CombatantList& potentialTargets,
                                              MoveHistoryList& turnHistory, AbilityMoveType moveType,
                                              const CombatantInstance::MoveEntries& selectableMoves);
  // Whether this is a good time to taunt. Always true for moves that do not taunt.
  static bool TauntCheck(const CombatantInstance& combatant, const CombatantList& currentCombatants,
                         const MoveInstance& selectedMove, MoveExecutionInfo& execInfo);
  static bool IsTeamTaunting(const CombatantInstance& combatant, const CombatantList& currentCombatants);
};
