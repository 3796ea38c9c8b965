#include "game/combat/sim/ScriptedCharacterControllers.h"

#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/Borrowed.h"
#include "game/data/config/KnownIds.h"

bool FTUEAICharacterController::TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                                                CharacterControllerDecision& decision) {
  ChooseLast(combatant.MoveList(), combatant, potentialTargets, decision);
  if (decision.Skip() || LowerCase(decision.Move->Id()) != "ftueend") return true;

  // The closing move hits only the characters that KnownIds lists as the last ones standing.
  const auto& lastStanding = KnownIds::Current().lastStanding;
  std::erase_if(potentialTargets, [&](const CombatantInstance* target) {
    return std::ranges::count(lastStanding, target->ProtoId()) == 0;
  });
  combatant.Battle().Events().TriggerEvent(BattleWords::ResignDefendersEvent);
  return true;
}

bool EnrageCharacterController::TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                                                CharacterControllerDecision& decision) {
  CombatantInstance* target = combatant.GetEnrageTarget(potentialTargets);
  if (!target) return true;
  const Borrowed<MoveHistoryList> history;
  combatant.Battle().GetMovesHistory(*history);
  const Borrowed<CombatantInstance::MoveEntries> moves;
  combatant.FindAvailableAIMoves(*moves, potentialTargets, *history);
  const Borrowed<MoveExecutionInfo> execInfo;
  execInfo->Setup(combatant, &potentialTargets, target, &*history, MoveExecutionType::Selected);
  const auto move = std::ranges::find_if(*moves, [&](const auto& candidate) {
    return candidate->Type() == AbilityMoveType::Basic && candidate->CanExecute(*execInfo);
  });
  if (move != moves->end()) decision = {*move, target};
  return true;
}
