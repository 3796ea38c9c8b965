#include "game/combat/sim/MoveExecutionInfo.h"

#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatantInstance.h"

CombatantInstance* FindById(const CombatantList& combatants, std::string_view id) {
  const auto found = std::ranges::find(combatants, id, &CombatantInstance::Id);
  return found == combatants.end() ? nullptr : *found;
}

void AddOnce(CombatantList& combatants, CombatantInstance* combatant) {
  if (combatant && std::ranges::find(combatants, combatant) == combatants.end())
    combatants.push_back(combatant);
}

void HitStack::Push(std::span<const TargetHitInfo> hits) {
  if (_depth == _lists.size()) _lists.emplace_back();
  _lists[_depth++].assign(hits.begin(), hits.end());
}

std::span<const TargetHitInfo> HitStack::Top() const {
  if (_depth == 0) return {};
  return _lists[_depth - 1];
}

bool HitStack::IsOnTop(const CombatantInstance* combatant) const {
  return std::ranges::any_of(Top(),
                             [combatant](const TargetHitInfo& hit) { return hit.Target == combatant; });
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
  targetHitList.Clear();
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
  targetHitList.Clear();
  _ownHistory.clear();
}
