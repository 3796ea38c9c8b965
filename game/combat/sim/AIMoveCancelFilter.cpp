#include "game/combat/sim/AIMoveCancelFilter.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/CharacterModifier.h"
#include "game/combat/rules/RestoringAbilities.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/combat/sim/TargetUtils.h"

namespace {

// A rule applies only to the profiles on its list, and only with a certain chance. If it does not apply, the
// move is ruled out just as if it did. Each call uses one of the battle's random numbers.
bool IsIgnored(const CombatantInstance& combatant, const std::vector<AIProfileId>& profileIDs,
               int32_t triggerPercent) {
  const int32_t roll = combatant.Battle().Random().Range(0, 100);
  return triggerPercent < roll ||
         std::ranges::find(profileIDs, combatant.GetAIProfileID()) == profileIDs.end();
}

// Nobody on the combatant's side is hurt enough to be healed.
bool IsTeamHealthy(const CombatantInstance& combatant, const CombatantList& currentCombatants,
                   const CombatAITuning& tuning) {
  if (IsIgnored(combatant, tuning.HealFilterProfileID, 100)) return true;
  float lowest = 1;
  float sum = 0;
  float count = 0;
  for (const CombatantInstance* member : currentCombatants) {
    if (member->FactionID() != combatant.FactionID()) continue;
    const float health = member->HealthPercentage();
    lowest = std::min(lowest, health);
    sum += health;
    ++count;
  }
  return lowest * 100 > static_cast<float>(tuning.LowestTeammatePercentHealthBelowWhichAiHeals) &&
         sum / count * 100 > static_cast<float>(tuning.AverageTeamPercentHealthBelowWhichAiHeals);
}

// The combatant has no friends to hide behind, or to hide.
bool IsAlone(const CombatantInstance& combatant, const CombatantList& currentCombatants,
             const std::vector<AIProfileId>& profileIDs, int32_t triggerPercent) {
  if (IsIgnored(combatant, profileIDs, triggerPercent)) return true;
  const auto friends = std::ranges::count_if(currentCombatants, [&](const CombatantInstance* member) {
    return member->FactionID() == combatant.FactionID() && member != &combatant;
  });
  return friends < 1 || friends > 3;
}

}  // namespace

AIProfileMask AIMoveCancelFilter::BuildAiProfileMask(CombatantInstance& combatant,
                                                     const CombatantList& currentCombatants,
                                                     const CombatantList& potentialTargets,
                                                     MoveHistoryList& turnHistory,
                                                     const CombatantInstance::MoveEntries& selectableMoves) {
  AIProfileMask mask;
  for (size_t i = 0; i < mask.size(); ++i) {
    mask[i] = !CheckIfMoveTypeShouldBeCanceled(combatant, currentCombatants, potentialTargets, turnHistory,
                                               static_cast<AbilityMoveType>(i), selectableMoves);
  }
  return mask;
}

bool AIMoveCancelFilter::CheckIfMoveTypeShouldBeCanceled(
    CombatantInstance& combatant, const CombatantList& currentCombatants,
    const CombatantList& potentialTargets, MoveHistoryList& turnHistory, AbilityMoveType moveType,
    const CombatantInstance::MoveEntries& selectableMoves) {
  const auto isOfType = [moveType](const auto& move) { return move->Type() == moveType; };
  if (std::ranges::none_of(selectableMoves, isOfType)) return true;
  const std::shared_ptr<MoveInstance> move = combatant.GetSelectableMoveByType(moveType);

  const Borrowed<CombatantList> targets;
  TargetUtils::FindTargetsOf(*move, combatant, potentialTargets, *targets);
  if (targets->empty()) {
    LoggingManager::LogWarning(
        "AIMoveCancelFilter is triggering on a move which could not extract valid targets");
    return true;
  }
  const Borrowed<MoveExecutionInfo> execInfo;
  execInfo->Setup(combatant, &*targets, targets->front(), &turnHistory, MoveExecutionType::Selected);
  if (!move->CanExecute(*execInfo)) return true;

  const CombatAITuning& tuning = combatant.Battle().Services().aiTuning.Tuning();
  if (move->HasAbilityType(HealCombatAbility::TypeID) &&
      IsTeamHealthy(combatant, currentCombatants, tuning)) {
    return true;
  }
  if (!TauntCheck(combatant, currentCombatants, *move, *execInfo)) return true;
  return move->WillApplyModifier(*execInfo, "InvisibilityModifier", false) &&
         IsAlone(combatant, currentCombatants, tuning.InvisibilityFilterProfileID,
                 tuning.PercentChanceToCancelInvisibilityWhenAlone);
}

bool AIMoveCancelFilter::TauntCheck(const CombatantInstance& combatant,
                                    const CombatantList& currentCombatants, const MoveInstance& selectedMove,
                                    MoveExecutionInfo& execInfo) {
  if (!selectedMove.WillApplyModifier(execInfo, "TauntModifier", true)) return true;
  const CombatAITuning& tuning = combatant.Battle().Services().aiTuning.Tuning();
  return !IsAlone(combatant, currentCombatants, tuning.TauntFilterProfileID,
                  tuning.PercentChanceToCancelTauntWhenAlone) &&
         !IsIgnored(combatant, tuning.TauntFilterProfileID,
                    tuning.PercentChanceToCancelTauntWhenAnotherTauntActive) &&
         !IsTeamTaunting(combatant, currentCombatants);
}

bool AIMoveCancelFilter::IsTeamTaunting(const CombatantInstance& combatant,
                                        const CombatantList& currentCombatants) {
  return std::ranges::any_of(currentCombatants, [&](const CombatantInstance* member) {
    return member->FactionID() == combatant.FactionID() &&
           std::ranges::any_of(member->ModifierList(), [](const auto& entry) {
             return entry->Modifier->HasModifierTypeInTree("TauntModifier");
           });
  });
}
