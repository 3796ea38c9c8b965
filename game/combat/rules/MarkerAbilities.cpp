#include "game/combat/rules/MarkerAbilities.h"

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/rules/MoveModel.h"

namespace {

// Belongs to no record and never runs.
class MarkerAbility final : public CombatAbility {
 public:
  explicit MarkerAbility(std::string_view type) { Type = type; }

 private:
  void OnExecute(const RuleList<Modifier>&, MoveExecutionInfo&, AbilityHistoryList&) const override {
    throw std::logic_error(Type + " does not run");
  }
};

std::shared_ptr<const MoveModel> MarkerMove(const std::string& id) {
  const auto move = std::make_shared<MoveModel>();
  move->Id = id;
  return move;
}

std::shared_ptr<MoveHistory> NewHistory(const std::shared_ptr<const MoveModel>& move,
                                        const std::shared_ptr<const CombatAbility>& ability,
                                        std::span<const std::string> ids) {
  const auto history = std::make_shared<MoveHistory>();
  history->move = move;
  history->moveId = move->Id;
  history->actorId = history->targetId = ids.front();
  AbilityHistory& entry = history->abilityHistoryList.emplace_back(
      AbilityHistory{.abilityType = ability->Type, .ability = ability});
  for (const std::string& id : ids) entry.executionList.push_back({.targetId = id});
  return history;
}

}  // namespace

std::shared_ptr<MoveHistory> DeathCheckAbility::GenerateDeathCheckAbilityHistory(
    const std::vector<std::string>& actorIds, const std::string& choreoId) {
  static const auto move = MarkerMove("death_check");
  static const auto ability = std::make_shared<MarkerAbility>(TypeID);
  std::shared_ptr<MoveHistory> history = NewHistory(move, ability, actorIds);
  history->choreographyId = choreoId;
  history->executionType = MoveExecutionType::Death;
  return history;
}

std::shared_ptr<MoveHistory> ExpireStatusEffectAbility::GenerateExpireStatusEffectHistory(
    const std::string& actorId, MoveExecutionType executionType) {
  static const auto move = MarkerMove("expire_status_effect_move");
  static const auto ability = std::make_shared<MarkerAbility>(TypeID);
  std::shared_ptr<MoveHistory> history = NewHistory(move, ability, {&actorId, 1});
  history->choreographyId = "apply_damage";
  history->executionType = executionType;
  return history;
}
