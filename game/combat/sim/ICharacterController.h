#pragma once

#include "game/combat/sim/MoveExecutionInfo.h"

class MoveInstance;

enum class CharacterControllerType : int32_t {
  PlayerCharacterController,
  AICharacterController,
  PlayerAICharacterController,
  EnrageCharacterController,
  FTUEAICharacterController,
  AICharacterControllerV2,
};

// What a combatant does with its turn.
struct CharacterControllerDecision {
  std::shared_ptr<MoveInstance> Move;
  CombatantInstance* PriorityTarget = nullptr;

  bool Skip() const { return !Move; }
  // Returns what the move did; null if it could not run or did nothing.
  std::shared_ptr<MoveHistory> ExecuteDecision(CombatantInstance& actor,
                                               const CombatantList& potentialTargets,
                                               MoveHistoryList& history) const;
};

// A player's choice, as the battle screen reports it: three ids.
struct AbilitySelectionData {
  std::string characterID;
  std::string priorityTargetID;
  std::string abilityProtoID;
};

// Decides what a combatant does when its turn comes.
class ICharacterController {
 public:
  virtual ~ICharacterController() = default;
  virtual CharacterControllerType Type() const = 0;
  virtual void Setup() {}  // called when a turn begins
  // Returns false to be called again in the next frame. Returning true without a move skips the turn.
  virtual bool TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                               CharacterControllerDecision& decision) = 0;
  // Passes on a choice that was made outside the simulation.
  virtual void MakeDecision(CombatantInstance& /*combatant*/, std::string_view /*moveId*/,
                            std::string_view /*priorityTargetID*/) {}
};

class CharacterControllerFactory {
 public:
  // Null for a kind that does not exist.
  static std::unique_ptr<ICharacterController> CreateController(CharacterControllerType type);
};
