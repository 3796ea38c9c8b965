#pragma once

#include "game/combat/sim/MoveHistory.h"

class CombatantInstance;

// Combatants live as long as their battle, so whoever thinks about a turn holds them by pointer.
using CombatantList = std::vector<CombatantInstance*>;

// Null if none of them has that id.
CombatantInstance* FindById(const CombatantList& combatants, std::string_view id);
// Adds nobody twice, and no null.
void AddOnce(CombatantList& combatants, CombatantInstance* combatant);

struct TargetHitInfo {
  CombatantInstance* Target;
  AbilityExecutionResultType Result;
};

// Whom the running abilities hit: a list for each, that of the innermost on top.
class HitStack {
 public:
  void Push(std::span<const TargetHitInfo> hits);
  void Pop() { --_depth; }
  std::span<const TargetHitInfo> Top() const;  // nobody, if no ability runs
  bool IsOnTop(const CombatantInstance* combatant) const;
  void Clear() { _depth = 0; }

 private:
  std::vector<std::vector<TargetHitInfo>> _lists;  // those above the depth are spare
  size_t _depth = 0;
};

// The circumstances under which a move, an ability or a mere question about them runs.
struct MoveExecutionInfo {
  CombatantInstance* actor = nullptr;
  const CombatantList* targetList = nullptr;    // who may be considered; never null after Setup
  CombatantInstance* priorityTarget = nullptr;  // who was chosen
  MoveHistoryList* history = nullptr;           // what happened before, oldest first
  CombatantInstance* instigator = nullptr;      // whose deed set this off
  CombatantInstance* owner = nullptr;
  MoveExecutionType executionType = MoveExecutionType::None;
  bool ignoreCooldown = false;

  HitStack targetHitList;
  float effectiveHitChance = 0;  // of the ability that is running

  // The actor is its own instigator and owner, unless somebody else is named afterwards.
  void Setup(CombatantInstance& combatant, const CombatantList* targets, CombatantInstance* target,
             MoveHistoryList* earlier, MoveExecutionType type, bool ignoreMoveCooldown = false);
  // Everything that happened in this turn.
  const MoveHistoryList& TurnHistory() const;
  void Remember(std::shared_ptr<MoveHistory> move);
  void Clear();

 private:
  MoveHistoryList _ownHistory;  // for a run that was given none
};
