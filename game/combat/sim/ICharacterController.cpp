#include "game/combat/sim/ICharacterController.h"

#include "game/combat/sim/AICharacterControllerV2.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/combat/sim/PlayerCharacterController.h"
#include "game/combat/sim/ScriptedCharacterControllers.h"
#include "game/combat/sim/TargetUtils.h"

std::unique_ptr<ICharacterController> CharacterControllerFactory::CreateController(
    CharacterControllerType type) {
  switch (type) {
    case CharacterControllerType::PlayerCharacterController:
      return std::make_unique<PlayerCharacterController>();
    case CharacterControllerType::AICharacterController:
      return std::make_unique<AICharacterController>();
    case CharacterControllerType::PlayerAICharacterController:
      return std::make_unique<PlayerAICharacterController>();
    case CharacterControllerType::EnrageCharacterController:
      return std::make_unique<EnrageCharacterController>();
    case CharacterControllerType::FTUEAICharacterController:
      return std::make_unique<FTUEAICharacterController>();
    case CharacterControllerType::AICharacterControllerV2:
      return std::make_unique<AICharacterControllerV2>();
  }
  return nullptr;
}

std::shared_ptr<MoveHistory> CharacterControllerDecision::ExecuteDecision(
    CombatantInstance& actor, const CombatantList& potentialTargets, MoveHistoryList& history) const {
  if (Skip()) return nullptr;
  CombatantInstance* target = PriorityTarget;
  if (!target) {
    // Not every decision names a target. Then the first one that the move can reach is used.
    const Borrowed<CombatantList> targets;
    TargetUtils::FindTargetsOf(*Move, actor, potentialTargets, *targets);
    if (targets->empty()) return nullptr;
    target = targets->front();
  }
  const Borrowed<MoveExecutionInfo> execInfo;
  execInfo->Setup(actor, &potentialTargets, target, &history, MoveExecutionType::Selected);
  return Move->TryExecute(*execInfo);
}
