#include "game/combat/sim/MoveHistory.h"

std::string ExecutionHistory::ToString() const {
  return "ExecutionHistory Result\nexecutionResult: " + std::string(Json::NameOf(executionResult)) +
         "\nvalue: " + std::to_string(value) + "\ntargetId: " + targetId;
}

std::string AbilityHistory::ToString() const {
  std::string text = "AbilityHistory Result\nAbilityType: " + std::string(abilityType) +
                     "\nChoreographyId: " + std::string(choreographyId) + "\nExecutionList: ";
  for (const ExecutionHistory& execution : executionList) text += "\n" + execution.ToString();
  return text;
}

std::string MoveHistory::ToString() const {
  std::string text = "MoveHistory Result\nmoveId: " + std::string(moveId) + "\nactorId: " + actorId +
                     "\nchoreographyId: " + std::string(choreographyId) + "\ntargetId: " + targetId;
  for (const AbilityHistory& ability : abilityHistoryList) text += "\n" + ability.ToString();
  return text;
}

bool CombatantSnapshot::WasMissed() const {
  const auto isBlow = [](const auto& result) { return result.AbilityType == "DamageCombatAbility"; };
  const auto isMiss = [](const auto& result) {
    return result.ExecutionResult == AbilityExecutionResultType::Miss;
  };
  return std::ranges::any_of(AbilityExecutionResults, isMiss) &&
         std::ranges::none_of(AbilityExecutionResults,
                              [&](const auto& result) { return isBlow(result) && !isMiss(result); });
}

const CombatantSnapshot* MoveHistory::FindSnapshot(std::string_view combatantId) const {
  const auto found = std::ranges::find(combatantSnapshots, combatantId, &CombatantSnapshot::CombatantID);
  return found == combatantSnapshots.end() ? nullptr : &*found;
}
