#pragma once

#include "game/combat/sim/MoveHistory.h"

class CombatantInstance;

// Combatants live as long as their battle, so code that runs during a turn uses plain pointers to them.
using CombatantList = std::vector<CombatantInstance*>;

// Null if none of them has that id.
CombatantInstance* FindById(const CombatantList& combatants, std::string_view id);
// Does nothing if the combatant is null or already in the list.
void AddOnce(CombatantList& combatants, CombatantInstance* combatant);

struct TargetHitInfo {
  CombatantInstance* Target;
  AbilityExecutionResultType Result;
};

// The targets that the running abilities have hit: one list per ability, the innermost on top.
class HitStack {
 public:
  void Push(std::span<const TargetHitInfo> hits);
  void Pop() { --_depth; }
  std::span<const TargetHitInfo> Top() const;  // empty if no ability runs
  bool IsOnTop(const CombatantInstance* combatant) const;
  void Clear() { _depth = 0; }

 private:
  std::vector<std::vector<TargetHitInfo>> _lists;  // those above the depth are kept for reuse
  size_t _depth = 0;
};

// The circumstances in which a move or an ability runs, or is checked.
struct MoveExecutionInfo {
  CombatantInstance* actor = nullptr;
  const CombatantList* targetList = nullptr;    // the possible targets; never null after Setup
  CombatantInstance* priorityTarget = nullptr;  // the chosen target
  MoveHistoryList* history = nullptr;           // what happened before, oldest first
  CombatantInstance* instigator = nullptr;      // whose action triggered this
  CombatantInstance* owner = nullptr;
  MoveExecutionType executionType = MoveExecutionType::None;
  bool ignoreCooldown = false;

  HitStack targetHitList;
  float effectiveHitChance = 0;  // of the ability that is running

  // The actor is its own instigator and owner, unless these are changed afterwards.
  void Setup(CombatantInstance& combatant, const CombatantList* targets, CombatantInstance* target,
             MoveHistoryList* earlier, MoveExecutionType type, bool ignoreMoveCooldown = false);
  // Everything that happened in this turn.
  const MoveHistoryList& TurnHistory() const;
  void Remember(std::shared_ptr<MoveHistory> move);
  void Clear();

 private:
  MoveHistoryList _ownHistory;  // used if Setup was given none
};
