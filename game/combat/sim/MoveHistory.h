#pragma once

#include "game/combat/rules/StatusEffectSnapshot.h"

class CombatAbility;
class MoveModel;

// What the simulation tells the view: everything that one run of a move did. The view plays the histories one
// after the other. They never change after they have been queued. The names are views of the design data,
// which a history keeps alive.

// What one ability did to one target.
struct ExecutionHistory {
  AbilityExecutionResultType executionResult = AbilityExecutionResultType::Hit;
  int32_t value = 0;  // damage, healing, shields ..., depending on the ability
  std::string targetId;

  std::string ToString() const;
};

struct AbilityHistory {
  std::string_view choreographyId;
  std::string_view abilityType;  // the name of a class, which identifies deaths and revives
  std::shared_ptr<const CombatAbility> ability;
  std::vector<ExecutionHistory> executionList;

  std::string ToString() const;
};

enum class HealthState : int32_t { Normal, Died, Revived };

struct CombatantExecutionResultSnapshot {
  int32_t Value = 0;
  std::string_view AbilityType;
  std::string_view ChoreographyText;  // the floating text and its color, if the ability has one
  std::string_view ChoreographyTextColorConfigName;
  bool isRootAbility = false;
  AbilityExecutionResultType ExecutionResult = AbilityExecutionResultType::Hit;
};

// A combatant right after a move, as the view should show it.
struct CombatantSnapshot {
  std::string CombatantID;
  int32_t Health = 0;
  int32_t MaxHealth = 0;
  int32_t Shields = 0;
  int32_t MaxShields = 0;
  float Speed = 0;
  bool IsDead = false;
  ::HealthState HealthState = ::HealthState::Normal;
  std::vector<StatusEffectSnapshot> CurrentEffects;
  std::vector<CombatantExecutionResultSnapshot> AbilityExecutionResults;

  bool WasMissed() const;  // every blow of the move has missed
};

struct MoveHistory {
  std::string_view moveId;
  std::string actorId;
  std::string_view choreographyId;
  std::string targetId;
  std::shared_ptr<const MoveModel> move;
  MoveExecutionType executionType = MoveExecutionType::None;
  std::vector<AbilityHistory> abilityHistoryList;
  std::vector<CombatantSnapshot> combatantSnapshots;  // one for each combatant that an ability reached

  const CombatantSnapshot* FindSnapshot(std::string_view combatantId) const;
  std::string ToString() const;
};

using MoveHistoryList = std::vector<std::shared_ptr<MoveHistory>>;
