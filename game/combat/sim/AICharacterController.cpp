#include "game/combat/sim/AICharacterController.h"

#include "engine/base/Random.h"
#include "game/app/LoggingManager.h"
#include "game/combat/rules/AppliedEffectAbilities.h"
#include "game/combat/rules/ApplyModifierAbility.h"
#include "game/combat/rules/QueueMoveCombatAbility.h"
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

void RemoveFullyDead(CombatantList& targets) {
  TargetUtils::FilterTargetsByAliveStatus(TargetStatusType::Alive, targets);
}

// The earlier one among equals; null for an empty list.
CombatantInstance* GetLowestStaminaTarget(const CombatantList& targets) {
  const auto lowest = std::ranges::min_element(targets, {}, &CombatantInstance::CurrentHealth);
  return lowest == targets.end() ? nullptr : *lowest;
}

// The weakest of those against whom the combatant is strong; else of those it is no worse against; else of
// all.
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

// Anybody whom the move can reach.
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
  RemoveFullyDead(*candidates);
  if (aim.wholeTeam) {
    std::ranges::copy(*candidates, std::back_inserter(foundTargets));
  } else if (!candidates->empty()) {
    foundTargets.push_back((*candidates)[Random::Range(0, static_cast<int32_t>(candidates->size()))]);
  }
}

void Prefer(CombatantInstance* target, CombatantList& foundTargets) {
  if (target) foundTargets.assign(1, target);
}

}  // namespace

bool AICharacterController::TryMakeDecision(CombatantInstance& combatant, CombatantList& potentialTargets,
                                            CharacterControllerDecision& decision) {
  BattleModel& battle = combatant.Battle();
  if (battle.Paused) return false;
  const Borrowed<MoveHistoryList> history;
  battle.GetMovesHistory(*history);
  const Borrowed<CombatantInstance::MoveEntries> moves;
  combatant.FindAvailableAIMoves(*moves, potentialTargets, *history);
  ChooseLast(*moves, combatant, potentialTargets, decision);
  return true;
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
  const AbilityTargetType targetType = move.FirstAbilityTargetType();
  const bool friendly = move.FirstAbilityTargetsFriendly();
  const Aim aim{.self = targetType == AbilityTargetType::TargetSelf,
                .friendly = friendly,
                .includeSelf = friendly && targetType != AbilityTargetType::Teammate &&
                               targetType != AbilityTargetType::FriendlyAOEExcludeSelf,
                .wholeTeam = move.FirstAbilityTargetAoE()};
  const std::string_view type = move.FirstAbilityType();
  if (type == "DamageCombatAbility") {
    FindDamageTargets(combatant, potentialTargets, aim.wholeTeam, foundTargets);
  } else if (type == "HealCombatAbility") {
    FindHealTargets(combatant, potentialTargets, aim, foundTargets);
  } else if (type == "AddShieldAbility") {
    FindHealTargets(combatant, potentialTargets, aim, foundTargets);
    if (foundTargets.empty()) FindPotentialTargets(combatant, potentialTargets, aim, foundTargets);
  } else if (type == "ReviveCombatAbility") {
    FindReviveTargets(combatant, potentialTargets, aim, foundTargets);
  } else if (type == ApplyModifierAbility::TypeID) {
    const auto& applying = static_cast<const ApplyModifierAbility&>(*move.FirstAbility());
    if (!applying.Modifier) return;
    // The others, such as stuns, it leaves to moves that do more.
    constexpr std::string_view useful[] = {"StatModifier", "InvisibilityModifier", "ImmunityModifier",
                                           "TrueSightModifier", "AwarenessModifier"};
    const std::string& applied = applying.Modifier->Type;
    if (std::ranges::find(useful, applied) != std::end(useful) ||
        (applied == "TauntModifier" &&
         AIMoveCancelFilter::TauntCheck(combatant, potentialTargets, move, execInfo))) {
      FindPotentialTargets(combatant, potentialTargets, aim, foundTargets);
    }
  } else if (type == ApplyMoveCombatAbility::TypeID) {
    const std::string& id = static_cast<const ApplyMoveCombatAbility&>(*move.FirstAbility()).MoveId;
    const std::shared_ptr<MoveInstance> applied = combatant.LoadMoveFromCache(id);
    const std::string_view effect = applied ? applied->FirstAbilityType() : "";
    if (effect == "DamageCombatAbility") {
      FindDamageTargets(combatant, potentialTargets, aim.wholeTeam, foundTargets);
    } else if (effect == "HealCombatAbility") {
      FindHealTargets(combatant, potentialTargets, aim, foundTargets);
    }
  } else if (type == RemoveByTagAbility::TypeID) {
    FindPotentialTargets(combatant, potentialTargets, aim, foundTargets);
    const auto tag = static_cast<const RemoveByTagAbility&>(*move.FirstAbility()).ModifierTag;
    if (aim.wholeTeam) return;
    Prefer(CombatSimHelpers::GetCombatantWithMostModifiers(foundTargets, tag, true), foundTargets);
  } else if (type == RemoveMoveCombatAbility::TypeID) {
    FindPotentialTargets(combatant, potentialTargets, aim, foundTargets);
    const std::string& id = static_cast<const RemoveMoveCombatAbility&>(*move.FirstAbility()).MoveId;
    if (aim.wholeTeam) return;
    Prefer(CombatSimHelpers::GetCombatantWithMostMoves(foundTargets, id, true), foundTargets);
  } else if (type == "StealModifierAbility" || type == "CopyModifierAbility") {
    FindPotentialTargets(combatant, potentialTargets, aim, foundTargets);
    const auto tag = static_cast<const TransferringAbility&>(*move.FirstAbility()).ModifierTag;
    if (aim.wholeTeam) return;
    Prefer(CombatSimHelpers::GetCombatantWithMostModifiers(foundTargets, tag, type == "StealModifierAbility"),
           foundTargets);
  } else if (type == QueueMoveCombatAbility::TypeID) {
    FindPotentialTargets(combatant, potentialTargets, aim, foundTargets);
    if (aim.wholeTeam || foundTargets.empty()) return;
    const int32_t chosen = combatant.Battle().Random().Range(0, static_cast<int32_t>(foundTargets.size()));
    Prefer(foundTargets[static_cast<size_t>(chosen)], foundTargets);
  } else {
    LoggingManager::LogError("move.FirstAbilityType [" + std::string(type) +
                             "] is not supported in FindTargets");
  }
}

bool PlayerAICharacterController::TryMakeDecision(CombatantInstance& combatant,
                                                  CombatantList& potentialTargets,
                                                  CharacterControllerDecision& decision) {
  BattleModel& battle = combatant.Battle();
  const Borrowed<MoveHistoryList> history;
  battle.GetMovesHistory(*history);
  const Borrowed<CombatantInstance::MoveEntries> moves;
  combatant.FindAvailableAIMoves(*moves, potentialTargets, *history);
  ChooseLast(*moves, combatant, potentialTargets, decision);
  if (!decision.Skip()) battle.Events().QueueEvent(BattleManager::AIValidSelectionEvent, combatant.Id());
  return true;
}
