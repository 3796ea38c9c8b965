#include "game/combat/sim/AICharacterController.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/AppliedEffectAbilities.h"
#include "game/combat/rules/ApplyModifierAbility.h"
#include "game/combat/rules/DamageCombatAbility.h"
#include "game/combat/rules/MoveData.h"
#include "game/combat/rules/QueueMoveCombatAbility.h"
#include "game/combat/rules/RestoringAbilities.h"
#include "game/combat/rules/TransferringAbilities.h"
#include "game/combat/sim/AIMoveCancelFilter.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatSimHelpers.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/TargetUtils.h"
#include "game/data/config/GlobalConfigManager.h"

namespace {

// What the first ability of a move says about its targets.
struct Aim {
  bool self;
  bool friendly;
  bool includeSelf;
  bool wholeTeam;
};

Aim AimOf(const CombatAbility& ability) {
  const AbilityTargetType targetType = ability.TargetType;
  return {.self = targetType == AbilityTargetType::TargetSelf,
          .friendly = ability.TargetsFriendly(),
          .includeSelf = ability.TargetsFriendly() && targetType != AbilityTargetType::Teammate &&
                         targetType != AbilityTargetType::FriendlyAOEExcludeSelf,
          .wholeTeam = ability.TargetsAoE()};
}

// The first one if several are equal; null for an empty list.
CombatantInstance* GetLowestStaminaTarget(const CombatantList& targets) {
  const auto lowest = std::ranges::min_element(targets, {}, &CombatantInstance::CurrentHealth);
  return lowest == targets.end() ? nullptr : *lowest;
}

// The weakest enemy against which the combatant is strong. If there is none, the weakest of those against
// which it is not at a disadvantage, or else of all.
void FindDamageTargets(CombatantInstance& combatant, const CombatantList& potentialTargets, bool wholeTeam,
                       CombatantList& foundTargets) {
  const Borrowed<CombatantList> candidates;
  if (wholeTeam) {
    TargetUtils::FindEnemyTargets(combatant, potentialTargets, *candidates);
    std::ranges::copy_if(*candidates, std::back_inserter(foundTargets),
                         [](const CombatantInstance* target) { return !target->IsDead(); });
    return;
  }
  TargetUtils::FindEnemySingleTargets(combatant, potentialTargets, *candidates);
  for (const AttackSeverity severity :
       {AttackSeverity::Strong, AttackSeverity::Normal, AttackSeverity::Weak}) {
    const Borrowed<CombatantList> group;
    std::ranges::copy_if(*candidates, std::back_inserter(*group), [&](const CombatantInstance* target) {
      return CombatUtils::GetMatchupAttackSeverity(combatant, *target) == severity;
    });
    if (!group->empty()) return foundTargets.push_back(GetLowestStaminaTarget(*group));
  }
}

void FindHealTargets(CombatantInstance& combatant, const CombatantList& potentialTargets, const Aim& aim,
                     CombatantList& foundTargets) {
  const float worthIt = combatant.Battle().GlobalConfig().targetHealPercentage;
  const Borrowed<CombatantList> healable;
  if (aim.self) {
    healable->push_back(&combatant);
  } else {
    TargetUtils::FindFriendlyTargets(combatant, potentialTargets, *healable, aim.includeSelf);
  }
  std::erase_if(*healable, [worthIt](const CombatantInstance* target) {
    return target->IsDead() || target->HealthPercentage() >= worthIt;
  });
  if (aim.wholeTeam) {
    std::ranges::copy(*healable, std::back_inserter(foundTargets));
  } else if (!healable->empty()) {
    foundTargets.push_back(GetLowestStaminaTarget(*healable));
  }
}

void FindReviveTargets(CombatantInstance& combatant, const CombatantList& potentialTargets, const Aim& aim,
                       CombatantList& foundTargets) {
  const Borrowed<CombatantList> dead;
  TargetUtils::FindFriendlyTargets(combatant, potentialTargets, *dead, aim.includeSelf);
  TargetUtils::FilterTargetsByAliveStatus(TargetStatusType::Dead, *dead);
  if (!aim.wholeTeam && dead->size() > 1) dead->resize(1);
  std::ranges::copy(*dead, std::back_inserter(foundTargets));
}

// Any targets that the move can reach.
void FindPotentialTargets(CombatantInstance& combatant, const CombatantList& potentialTargets, const Aim& aim,
                          CombatantList& foundTargets) {
  if (aim.self) return foundTargets.push_back(&combatant);
  const Borrowed<CombatantList> candidates;
  if (aim.friendly) {
    TargetUtils::FindFriendlyTargets(combatant, potentialTargets, *candidates, aim.includeSelf);
  } else if (aim.wholeTeam || combatant.HasTrueSight()) {
    TargetUtils::FindEnemyTargets(combatant, potentialTargets, *candidates);
  } else {
    TargetUtils::FindEnemySingleTargets(combatant, potentialTargets, *candidates);
  }
  TargetUtils::FilterTargetsByAliveStatus(TargetStatusType::Alive, *candidates);
  if (aim.wholeTeam) {
    std::ranges::copy(*candidates, std::back_inserter(foundTargets));
  } else if (!candidates->empty()) {
    foundTargets.push_back(CombatUtils::PickByGeneralChance(*candidates));
  }
}

// The AI does not use a move just for one of the others, such as a stun.
bool IsWorthAMove(const Modifier& modifier) {
  constexpr std::string_view kinds[] = {"StatModifier", "InvisibilityModifier", "ImmunityModifier",
                                        "TrueSightModifier", "AwarenessModifier"};
  return std::ranges::find(kinds, modifier.Type) != std::end(kinds);
}

// The one with the most effects that the ability can take or copy. For a queued move, a random one.
CombatantInstance* FindBestSuited(const CombatAbility& ability, const CombatantList& found) {
  if (const auto* removing = dynamic_cast<const RemoveByTagAbility*>(&ability)) {
    return CombatSimHelpers::GetCombatantWithMostModifiers(found, removing->ModifierTag, true);
  }
  if (const auto* removing = dynamic_cast<const RemoveMoveCombatAbility*>(&ability)) {
    return CombatSimHelpers::GetCombatantWithMostMoves(found, removing->MoveId, true);
  }
  if (const auto* taking = dynamic_cast<const TransferringAbility*>(&ability)) {
    return CombatSimHelpers::GetCombatantWithMostModifiers(found, taking->ModifierTag, taking->Steals());
  }
  return CombatUtils::PickByBattleChance(found);
}

}  // namespace

bool AICharacterController::TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                                            CharacterControllerDecision& decision) {
  if (combatant.Battle().Paused) return false;
  ChooseAmongUsable(combatant, potentialTargets, decision);
  return true;
}

void AICharacterController::ChooseAmongUsable(CombatantInstance& combatant,
                                              const CombatantList& potentialTargets,
                                              CharacterControllerDecision& decision) {
  const Borrowed<MoveHistoryList> history;
  combatant.Battle().GetMovesHistory(*history);
  const Borrowed<CombatantInstance::MoveEntries> moves;
  combatant.FindAvailableAIMoves(*moves, potentialTargets, *history);
  ChooseLast(*moves, combatant, potentialTargets, decision);
}

void AICharacterController::ChooseLast(const std::vector<std::shared_ptr<MoveInstance>>& moves,
                                       CombatantInstance& combatant, const CombatantList& potentialTargets,
                                       CharacterControllerDecision& decision) {
  const Borrowed<MoveHistoryList> history;
  combatant.Battle().GetMovesHistory(*history);
  const Borrowed<MoveExecutionInfo> execInfo;
  execInfo->Setup(combatant, &potentialTargets, nullptr, &*history, MoveExecutionType::Selected);
  for (size_t i = moves.size(); i-- > 0;) {
    if (!moves[i]->CanExecute(*execInfo)) continue;
    const Borrowed<CombatantList> targets;
    FindTargets(*moves[i], *execInfo, combatant, potentialTargets, *targets);
    if (targets->empty()) continue;
    decision = {moves[i], targets->front()};
    return;
  }
}

void AICharacterController::FindTargets(const MoveInstance& move, MoveExecutionInfo& execInfo,
                                        CombatantInstance& combatant, const CombatantList& potentialTargets,
                                        CombatantList& foundTargets) {
  const CombatAbility* first = move.FirstAbility();
  const Aim aim = first ? AimOf(*first) : Aim();
  const std::string_view type = move.FirstAbilityType();
  const auto findForDamageOrHealing = [&](std::string_view effect) {
    if (effect == DamageCombatAbility::TypeID)
      FindDamageTargets(combatant, potentialTargets, aim.wholeTeam, foundTargets);
    if (effect == HealCombatAbility::TypeID) FindHealTargets(combatant, potentialTargets, aim, foundTargets);
  };

  if (type == DamageCombatAbility::TypeID || type == HealCombatAbility::TypeID) {
    findForDamageOrHealing(type);
  } else if (type == ApplyMoveCombatAbility::TypeID) {
    const auto applied =
        combatant.Battle().Moves().GetMoveById(static_cast<const ApplyMoveCombatAbility&>(*first).MoveId);
    if (applied && applied->FirstAbility()) findForDamageOrHealing(applied->FirstAbility()->Type);
  } else if (type == AddShieldAbility::TypeID) {
    FindHealTargets(combatant, potentialTargets, aim, foundTargets);
    if (foundTargets.empty()) FindPotentialTargets(combatant, potentialTargets, aim, foundTargets);
  } else if (type == ReviveCombatAbility::TypeID) {
    FindReviveTargets(combatant, potentialTargets, aim, foundTargets);
  } else if (type == ApplyModifierAbility::TypeID) {
    const Modifier* modifier = static_cast<const ApplyModifierAbility&>(*first).Modifier.get();
    if (!modifier) return;
    if (IsWorthAMove(*modifier) ||
        (modifier->Type == "TauntModifier" &&
         AIMoveCancelFilter::TauntCheck(combatant, potentialTargets, move, execInfo))) {
      FindPotentialTargets(combatant, potentialTargets, aim, foundTargets);
    }
  } else if (type == RemoveByTagAbility::TypeID || type == RemoveMoveCombatAbility::TypeID ||
             type == StealModifierAbility::TypeID || type == CopyModifierAbility::TypeID ||
             type == QueueMoveCombatAbility::TypeID) {
    FindPotentialTargets(combatant, potentialTargets, aim, foundTargets);
    if (aim.wholeTeam) return;
    // There is only one, so this changes nothing. But it uses the battle's random numbers.
    if (CombatantInstance* best = FindBestSuited(*first, foundTargets)) foundTargets.assign(1, best);
  } else {
    LoggingManager::LogError("move.FirstAbilityType [" + std::string(type) +
                             "] is not supported in FindTargets");
  }
}

bool AICharacterController::ShouldUseTaunt(const CombatantInstance& combatant,
                                           const CombatantList& potentialTargets) {
  const Borrowed<CombatantList> friends;
  TargetUtils::FindFriendlyTargets(combatant, potentialTargets, *friends, false);
  return !friends->empty() && !AIMoveCancelFilter::IsTeamTaunting(combatant, potentialTargets);
}

bool PlayerAICharacterController::TryMakeDecision(CombatantInstance& combatant,
                                                  CombatantList& potentialTargets,
                                                  CharacterControllerDecision& decision) {
  ChooseAmongUsable(combatant, potentialTargets, decision);
  EventManager& events = combatant.Battle().Events();
  if (!decision.Skip() && events.IsHeard(BattleWords::AIValidSelectionEvent)) {
    events.QueueEvent(BattleWords::AIValidSelectionEvent, combatant.Id());
  }
  return true;
}
