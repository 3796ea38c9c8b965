#include "game/combat/sim/MoveExecutionInfo.h"

#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatantInstance.h"

void HitStack::Push(std::vector<TargetHitInfo>& hits) {
  if (_depth == _lists.size()) _lists.emplace_back();
  std::swap(_lists[_depth++], hits);
  hits.clear();
}

std::span<const TargetHitInfo> HitStack::Top() const {
  if (_depth == 0) return {};
  return _lists[_depth - 1];
}

void MoveExecutionInfo::Setup(CombatantInstance& combatant, const CombatantList* targets,
                              CombatantInstance* target, MoveHistoryList* earlier, MoveExecutionType type,
                              bool ignoreMoveCooldown) {
  static const CombatantList nobody;
  actor = instigator = owner = &combatant;
  targetList = targets ? targets : &nobody;
  priorityTarget = target;
  history = earlier;
  executionType = type;
  ignoreCooldown = ignoreMoveCooldown;
}

const MoveHistoryList& MoveExecutionInfo::TurnHistory() const {
  return actor->Battle().GetTurnMoveHistory();
}

void MoveExecutionInfo::Remember(std::shared_ptr<MoveHistory> move) {
  if (!history) history = &_ownHistory;
  history->push_back(std::move(move));
}

void MoveExecutionInfo::Clear() {
  actor = priorityTarget = instigator = owner = nullptr;
  targetList = nullptr;
  history = nullptr;
  executionType = MoveExecutionType::None;
  ignoreCooldown = false;
  targetHitList.Clear();
  _ownHistory.clear();
}
