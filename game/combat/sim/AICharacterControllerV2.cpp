#include "game/combat/sim/AICharacterControllerV2.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/AIAbilityPrototype.h"
#include "game/combat/sim/AIMoveCancelFilter.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatUtils.h"

bool AICharacterControllerV2::TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                                              CharacterControllerDecision& decision) {
  BattleModel& battle = combatant.Battle();
  if (battle.Paused) return false;
  const Borrowed<MoveHistoryList> history;
  battle.GetMovesHistory(*history);
  const Borrowed<CombatantList> everybody;
  battle.GetAllCurrentCombatants(*everybody);
  const Borrowed<CombatantInstance::MoveEntries> moves;
  combatant.FindAvailableAIMoves(*moves, potentialTargets, *history);

  const AIProfileMask mask =
      AIMoveCancelFilter::BuildAiProfileMask(combatant, *everybody, potentialTargets, *history, *moves);
  const AIProfileResultData selection =
      battle.GetAIProfileSelection(combatant.GetAIProfileID(), AISet::Basic, mask);
  // If no kind of move has a weight, the profile says Basic, even if that cannot be used.
  std::shared_ptr<MoveInstance> move = combatant.GetSelectableMoveByType(selection.moveType);
  if (!mask[static_cast<size_t>(selection.moveType)]) move = moves->empty() ? nullptr : moves->front();
  if (!move) return true;

  const Borrowed<CombatantList> targets;
  TargetUtils::FindTargetsOf(*move, combatant, potentialTargets, *targets);
  CombatantInstance* target =
      (selection.optimal && move->AIAbilityProto() ? GetOptimalTarget : GetRandomTarget)(combatant, *move,
                                                                                         *targets);
  if (target) decision = {std::move(move), target};
  return true;
}

CombatantInstance* AICharacterControllerV2::GetOptimalTarget(CombatantInstance& combatant,
                                                             const MoveInstance& move,
                                                             const CombatantList& potentialTargets) {
  const Borrowed<CombatantList> targets;
  TargetUtils::GetTargetsByTargetType(combatant, move.FirstAbilityTargetType(), potentialTargets, *targets);
  for (const SearchCondition& condition : move.AIAbilityProto()->SearchConditions) {
    if (targets->size() <= 1) break;
    const Borrowed<CombatantList> best;
    TargetUtils::FilterTargetsBySearchCondition(combatant, condition, *targets, *best);
    *targets = *best;
  }
  return CombatUtils::PickByGeneralChance(*targets);
}

CombatantInstance* AICharacterControllerV2::GetRandomTarget(CombatantInstance& combatant,
                                                            const MoveInstance& move,
                                                            const CombatantList& potentialTargets) {
  AbilityTargetType targetType = move.FirstAbilityTargetType();
  if (!TargetUtils::IsChosen(targetType)) {
    LoggingManager::Log("AICharacterControllerV2::GetRandomTarget: type = " + NameOrNumber(targetType) +
                        " is not supported.");
    return nullptr;
  }
  // Here, taunts and invisibility also matter for attacks on a whole team.
  if (targetType == AbilityTargetType::EnemyAOE) targetType = AbilityTargetType::EnemySingle;
  if (targetType == AbilityTargetType::FriendlyAOEExcludeMainTarget) {
    targetType = AbilityTargetType::FriendlyAOE;
  }
  const Borrowed<CombatantList> targets;
  TargetUtils::GetTargetsByTargetType(combatant, targetType, potentialTargets, *targets);
  return CombatUtils::PickByBattleChance(*targets);
}
