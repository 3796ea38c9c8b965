#include "game/combat/sim/AbilitySelectionParams.h"

#include "game/cellar/BattleWords.h"
#include "game/cellar/EventManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/ICharacterController.h"

void AbilitySelectionParams::OnSelectionMade(int32_t index, EventManager& events) const {
  if (index < 0) return;
  const auto unknown = [index](const std::string& what) {
    LoggingManager::LogError("Unknown " + what + ": " + std::to_string(index));
  };
  if (index >= std::ssize(targetFloaters)) return unknown("target index");
  const std::string& targetID = targetFloaters[index].targetCombatantID;
  if (abilityProtoID.empty()) return unknown("abilityProtoID");
  if (targetID.empty()) return unknown("priorityTargetID");
  if (characterID.empty()) return unknown("characterID");
  events.TriggerEvent(BattleWords::DidSelectAbilityAndEnemyEvent, {characterID, targetID, abilityProtoID});
}
