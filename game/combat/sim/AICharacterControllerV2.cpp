#include "game/combat/sim/AICharacterControllerV2.h"

#include "engine/base/Random.h"
#include "game/app/LoggingManager.h"
#include "game/combat/sim/AIAbilityPrototype.h"
#include "game/combat/sim/AIMoveCancelFilter.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/Borrowed.h"
#include "game/data/tables/ProgressionDataManager.h"

bool AICharacterControllerV2::TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                                              CharacterControllerDecision& decision) {
  BattleModel& battle = combatant.Battle();
  if (battle.Paused) return false;
  const Borrowed<MoveHistoryList> history;
  battle.GetMovesHistory(*history);
  const Borrowed<CombatantList> everybody;
  battle.GetCurrentCombatants(*everybody);
  const Borrowed<CombatantInstance::MoveEntries> moves;
  combatant.FindAvailableAIMoves(*moves, potentialTargets, *history);

  const AIProfileMask mask =
      AIMoveCancelFilter::BuildAiProfileMask(combatant, *everybody, potentialTargets, *history, *moves);
  const AIProfileResultData selection =
      battle.Design().progression.AIProfileData().EvaluateAIProfile(combatant.GetAIProfileID(), mask);
  // Without any weight the profile says Basic, also when that cannot be used.
  std::shared_ptr<MoveInstance> move = combatant.GetSelectableMoveByType(selection.moveType);
  if (!mask[static_cast<size_t>(selection.moveType)]) move = moves->empty() ? nullptr : moves->front();
  if (!move) return true;

  const Borrowed<CombatantList> reachable;
  TargetUtils::GetTargetsByTargetType(combatant, move->FirstAbilityTargetType(), potentialTargets,
                                      *reachable);
  const Borrowed<CombatantList> targets;
  TargetUtils::FilterAliveTargets(*move, *reachable, *targets);
  CombatantInstance* target =
      (selection.optimal && move->AIAbilityProto() ? GetOptimalTarget : GetRandomTarget)(combatant, *move,
                                                                                         *targets);
  if (target) decision = {std::move(move), target};
  return true;
}

CombatantInstance* AICharacterControllerV2::GetOptimalTarget(CombatantInstance& combatant,
                                                             const MoveInstance& move,
                                                             const CombatantList& potentialTargets) {
  CombatantList targets;
  TargetUtils::GetTargetsByTargetType(combatant, move.FirstAbilityTargetType(), potentialTargets, targets);
  for (const SearchCondition& condition : move.AIAbilityProto()->SearchConditions) {
    if (targets.size() <= 1) break;
    CombatantList best;
    TargetUtils::FilterTargetsBySearchCondition(combatant, condition, targets, best);
    targets = std::move(best);
  }
  if (targets.empty()) return nullptr;
  return targets[Random::Range(0, static_cast<int32_t>(targets.size()))];
}

CombatantInstance* AICharacterControllerV2::GetRandomTarget(CombatantInstance& combatant,
                                                            const MoveInstance& move,
                                                            const CombatantList& potentialTargets) {
  AbilityTargetType targetType = move.FirstAbilityTargetType();
  if (!TargetUtils::IsChosen(targetType)) {
    LoggingManager::Log("AICharacterControllerV2::GetRandomTarget: type = " +
                        std::string(Json::NameOf(targetType)) + " is not supported.");
    return nullptr;
  }
  // Here taunts and invisibility count for blows at a whole team, too.
  if (targetType == AbilityTargetType::EnemyAOE) targetType = AbilityTargetType::EnemySingle;
  if (targetType == AbilityTargetType::FriendlyAOEExcludeMainTarget)
    targetType = AbilityTargetType::FriendlyAOE;
  const Borrowed<CombatantList> targets;
  TargetUtils::GetTargetsByTargetType(combatant, targetType, potentialTargets, *targets);
  if (targets->empty()) return nullptr;
  return (*targets)[combatant.Battle().Random().Range(0, static_cast<int32_t>(targets->size()))];
}
