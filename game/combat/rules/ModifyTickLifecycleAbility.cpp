#include "game/combat/rules/ModifyTickLifecycleAbility.h"

#include "game/combat/sim/CombatSimHelpers.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<ModifyTickLifecycleAbility> registered;

void ModifyTickLifecycleAbility::Describe(::Type<ModifyTickLifecycleAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(ModifyTickLifecycleAbility, ModifierTag, ModifierKind, SpecifyModType, ModifierType,
              ModifierStat, AdjustmentValue, AdjustmentAction);
}

void ModifyTickLifecycleAbility::OnExecute(const RuleList<Modifier>&, MoveExecutionInfo& execInfo,
                                           AbilityHistoryList& results) const {
  const Borrowed<CombatantList> targets, hit;
  FindTargets(execInfo, *targets);
  std::erase_if(*targets, [](const CombatantInstance* target) {
    return target->CanNotBeTargetedByNormalCombatAbility();
  });
  const int32_t adjustment = AdjustmentValue * static_cast<int32_t>(AdjustmentAction);
  Reach(*targets, execInfo, results, [&](CombatantInstance& target) -> ExecutionHistory {
    hit->push_back(&target);
    return {AbilityExecutionResultType::Hit, adjustment, {}};
  });

  const auto effects = CombatSimHelpers::GetCombatantsWithModsAndMoves(
      *hit, {.tag = ModifierTag,
             .kind = ModifierKind,
             .modifierType = SpecifyModType ? std::string_view(ModifierType) : std::string_view(),
             .stat = ModifierStat});
  for (const CombatantModifierPair& effect : effects) {
    CombatantInstance& bearer = *effect.combatantInstance;
    if (effect.characterModifier) bearer.AdjustModifierTickLifecycle(effect.characterModifier, adjustment);
    if (effect.moveInstance) bearer.AdjustMoveTickLifecycle(effect.moveInstance, adjustment);
  }
  for (CombatantInstance* target : *hit) target->CleanupExpiredModsAndMoves();
}

std::string ModifyTickLifecycleAbility::OnValidate() const {
  std::string text;
  if (SpecifyModType && ModifierType.empty()) {
    text += "'Modifier Type' cannot be null if you select 'Specify Modifier Type'.\n";
  }
  if (SpecifyModType && ModifierType == "StatModifier" && ModifierStat == HeroStat::None) {
    text +=
        "'Modifier Stat' cannot be 'None' if you select 'Specify Modifier Type' and set 'Modifier Type' to "
        "'StatModifier'\n";
  }
  if (AdjustmentValue < 1) text += "• Adjustment Value needs to be non-negative.\n";
  if (AdjustmentAction == AdjustmentActionType::None) text += "• Adjustment Action needs to be defined.\n";
  return text;
}
