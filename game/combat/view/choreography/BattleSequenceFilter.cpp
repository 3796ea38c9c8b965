#include "game/combat/view/choreography/BattleSequenceFilter.h"

#include "game/combat/rules/MarkerAbilities.h"
#include "game/combat/rules/RestoringAbilities.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/choreography/BattleNodes.h"
#include "game/combat/view/choreography/CommonChoreographies.h"

namespace {

using SequenceStep = ChoreographySequenceStep;

bool Landed(const ExecutionHistory& execution) {
  return execution.executionResult == AbilityExecutionResultType::Hit ||
         execution.executionResult == AbilityExecutionResultType::CriticalHit;
}

bool UsesCinematicCameras(const Ref<TacticalPerformer>& actor) {
  if (!actor) return false;
  return actor->IsAttacker() || (actor->Config().ViewEntry && actor->Config().ViewEntry->UseCinematicCameras);
}

// Creates the steps below the root, and keeps track of the targets whose outcome is already covered.
class StepMaker {
 public:
  StepMaker(const MoveHistory& move, const BattleModel& battle, std::vector<std::string> mainTargets)
      : _move(move), _battle(battle), _covered(std::move(mainTargets)) {}

  // If there is nothing to show, the step has no choreography.
  SequenceStep StepFor(const AbilityHistory& ability, const std::string& target) {
    using namespace CommonChoreographies;
    const CombatantInstance* combatant = _battle.FindCurrentCombatant(target);
    const bool isAttacker = combatant && combatant->IsUserTeam();
    if (ability.abilityType == DeathCombatAbility::TypeID) {
      SequenceStep death = After(target, _move.actorId, isAttacker ? DeathAttacker : DeathDefender);
      death.forceSequence = true;
      // The main targets fall with the blow. All others are struck only when the choreography is over.
      if (std::ranges::count(BattleSequenceFilter::GetMainTargetsOfMoveHistory(_move), target))
        death.animationEvent = ChoreographyNodeApplyDamage::TypeID;
      return death;
    }
    if (ability.abilityType == ReviveCombatAbility::TypeID) {
      Cover(target);
      return After(target, target, isAttacker ? BeamInAttacker : BeamInDefender);
    }
    if (ability.abilityType == DeathCheckAbility::TypeID) return After(target, target, _move.choreographyId);
    if (!ability.choreographyId.empty()) return After(_move.actorId, target, ability.choreographyId);
    return After(_move.actorId, target, Cover(target) ? ApplyDamage : "");
  }

 private:
  static SequenceStep After(const std::string& source, const std::string& target,
                            std::string_view choreography) {
    return {source, {target}, std::string(choreography), SequenceStep::ChoreographyComplete};
  }

  // False if it was covered already.
  bool Cover(const std::string& target) {
    if (std::ranges::count(_covered, target)) return false;
    _covered.push_back(target);
    return true;
  }

  const MoveHistory& _move;
  const BattleModel& _battle;
  std::vector<std::string> _covered;
};

}  // namespace

ChoreographySequenceStep BattleSequenceFilter::FilterMoveHistory(const MoveHistory& moveHistory,
                                                                 const BattleModel& battleModel,
                                                                 const BattleStage& stage) {
  SequenceStep root{moveHistory.actorId, GetMainTargetsOfMoveHistory(moveHistory)};
  if (!IsDeathCheck(moveHistory)) root.choreographyID = moveHistory.choreographyId;
  root.useCinematicCameras = UsesCinematicCameras(stage.GetPerformerByIdInCurrentLayout(moveHistory.actorId));

  StepMaker maker(moveHistory, battleModel, root.targetPerformerIDs);
  for (const AbilityHistory& ability : moveHistory.abilityHistoryList) {
    for (const ExecutionHistory& execution : ability.executionList) {
      if (!Landed(execution)) continue;
      SequenceStep step = maker.StepFor(ability, execution.targetId);
      step.useCinematicCameras = root.useCinematicCameras;
      if (!step.choreographyID.empty()) root.children.push_back(std::move(step));
    }
  }
  return root;
}

std::vector<std::string> BattleSequenceFilter::GetMainTargetsOfMoveHistory(const MoveHistory& moveHistory) {
  std::vector<std::string> targets;
  if (moveHistory.abilityHistoryList.empty()) return targets;
  for (const ExecutionHistory& execution : moveHistory.abilityHistoryList.front().executionList) {
    if (!std::ranges::count(targets, execution.targetId)) targets.push_back(execution.targetId);
  }
  return targets;
}

bool BattleSequenceFilter::IsDeathCheck(const MoveHistory& moveHistory) {
  const auto& abilities = moveHistory.abilityHistoryList;
  return !abilities.empty() && abilities.front().abilityType == DeathCheckAbility::TypeID;
}
