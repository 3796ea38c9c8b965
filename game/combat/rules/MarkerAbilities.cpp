#include "game/combat/rules/MarkerAbilities.h"

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/sim/CombatantInstance.h"

namespace {

// Never appears in a record, and never runs.
class MarkerAbility final : public CombatAbility {
 public:
  explicit MarkerAbility(std::string_view type) { Type = type; }

 private:
  void OnExecute(const RuleList<Modifier>&, MoveExecutionInfo&, AbilityHistoryList&) const override {
    throw std::logic_error(Type + " does not run");
  }
};

std::shared_ptr<const MoveModel> MarkerMove(std::string_view id) {
  const auto move = std::make_shared<MoveModel>();
  move->Id = id;
  move->Name.assign(id);
  return move;
}

// All histories of a kind share its move and its ability.
template <class Kind>
std::shared_ptr<MoveHistory> NewHistory(std::span<CombatantInstance* const> combatants,
                                        std::string_view choreographyId, MoveExecutionType executionType) {
  static const auto move = MarkerMove(Kind::moveId);
  static const auto ability = std::make_shared<const MarkerAbility>(Kind::TypeID);
  const auto history = std::make_shared<MoveHistory>();
  history->move = move;
  history->moveId = Kind::moveId;
  history->actorId = history->targetId = combatants.front()->Id();
  history->choreographyId = choreographyId;
  history->executionType = executionType;
  AbilityHistory& entry = history->abilityHistoryList.emplace_back(
      AbilityHistory{.abilityType = Kind::TypeID, .ability = ability});
  entry.executionList.reserve(combatants.size());
  for (const CombatantInstance* combatant : combatants)
    entry.executionList.push_back({.targetId = combatant->Id()});
  return history;
}

}  // namespace

std::shared_ptr<MoveHistory> DeathCheckAbility::GenerateDeathCheckAbilityHistory(const CombatantList& fallen,
                                                                                 const char* choreoId) {
  return NewHistory<DeathCheckAbility>(fallen, choreoId, MoveExecutionType::Death);
}

std::shared_ptr<MoveHistory> ExpireStatusEffectAbility::GenerateExpireStatusEffectHistory(
    CombatantInstance& bearer, MoveExecutionType executionType) {
  CombatantInstance* const one[] = {&bearer};
  return NewHistory<ExpireStatusEffectAbility>(one, "apply_damage", executionType);
}
