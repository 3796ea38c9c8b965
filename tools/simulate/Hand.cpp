#include "tools/simulate/Hand.h"

#include "game/combat/rules/AppliedEffectAbilities.h"
#include "game/combat/rules/RestoringAbilities.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/combat/sim/TargetUtils.h"

namespace {

constexpr float hurt = 0.7f;

bool IsForFriends(const std::shared_ptr<MoveInstance>& move) {
  return move->FirstAbilityTargetsFriendly();
}

// Null if this is not the right moment for the move.
CombatantInstance* WhomToHelp(const MoveInstance& move, const CombatantList& targets) {
  if (targets.empty()) return nullptr;
  const std::string_view type = move.FirstAbilityType();
  const bool heals = type == HealCombatAbility::TypeID || type == ApplyMoveCombatAbility::TypeID;
  CombatantInstance* weakest = *std::ranges::min_element(targets, {}, &CombatantInstance::HealthPercentage);
  return heals && weakest->HealthPercentage() >= hurt ? nullptr : weakest;
}

// The enemy who will fall first. Those who are immune to damage come last.
CombatantInstance* WhomToStrike(const CombatantInstance& hero, const CombatantList& targets) {
  const auto blowsLeft = [&hero](const CombatantInstance* enemy) {
    if (enemy->IsImmuneToEffect(BattleWords::ImmunityType::Damage)) return std::numeric_limits<float>::max();
    return static_cast<float>(enemy->CurrentHealth() + enemy->Shields()) /
           CombatUtils::GetMatchupAttackModifier(hero, *enemy);
  };
  return targets.empty() ? nullptr : *std::ranges::min_element(targets, {}, blowsLeft);
}

}  // namespace

bool Hand::TryMakeDecision(CombatantInstance& hero, CombatantList& everybody,
                           CharacterControllerDecision& decision) {
  const Borrowed<CombatantInstance::MoveEntries> moves;
  hero.FindSelectableMoves(*moves);
  std::erase_if(*moves, [&](const auto& move) { return !move->GetMoveStatus(hero, everybody).IsEnabled(); });
  // Weak healing moves come before strong ones, and strong attacks before weak ones.
  std::ranges::reverse(std::ranges::stable_partition(*moves, IsForFriends));
  for (const auto& move : *moves) {
    const Borrowed<CombatantList> targets;
    TargetUtils::FindTargetsOf(*move, hero, everybody, *targets);
    CombatantInstance* target =
        IsForFriends(move) ? WhomToHelp(*move, *targets) : WhomToStrike(hero, *targets);
    if (!target) continue;
    decision = {move, target};
    break;
  }
  return true;
}
