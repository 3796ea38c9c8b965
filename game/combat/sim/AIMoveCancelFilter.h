#pragma once

#include "game/combat/sim/CombatantInstance.h"
#include "game/data/tables/AIProfileData.h"

// Strikes out the kinds of move that an AI cannot, or had better not, use in this turn.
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
  // Whether now is a time to taunt; true for every move that does not.
  static bool TauntCheck(const CombatantInstance& combatant, const CombatantList& currentCombatants,
                         const MoveInstance& selectedMove, MoveExecutionInfo& execInfo);
  static bool IsTeamTaunting(const CombatantInstance& combatant, const CombatantList& currentCombatants);
};
