#include "game/combat/rules/ModifyTickLifecycleAbility.h"

#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<ModifyTickLifecycleAbility> registered;

void ModifyTickLifecycleAbility::Describe(::Type<ModifyTickLifecycleAbility>& type) {
  type.Base<CombatAbility>();
  type.Base<EffectChoice>();
  JSON_FIELDS(ModifyTickLifecycleAbility, AdjustmentValue, AdjustmentAction);
}

void ModifyTickLifecycleAbility::OnExecute(const RuleList<Modifier>&, MoveExecutionInfo& execInfo,
                                           AbilityHistoryList& results) const {
  const Borrowed<CombatantList> targets;
  FindNormalTargets(execInfo, *targets);
  const int32_t adjustment = Signed(AdjustmentValue, AdjustmentAction);
  ReachWith(adjustment, *targets, execInfo, results);
  std::erase_if(*targets,
                [&](const CombatantInstance* target) { return !execInfo.targetHitList.IsOnTop(target); });

  const Borrowed<CombatantModifierPairs> effects;
  CombatSimHelpers::GetCombatantsWithModsAndMoves(*targets, Filter(false, false), *effects);
  for (const CombatantModifierPair& effect : *effects) {
    CombatantInstance& bearer = *effect.combatantInstance;
    if (effect.characterModifier) bearer.AdjustModifierTickLifecycle(effect.characterModifier, adjustment);
    if (effect.moveInstance) bearer.AdjustMoveTickLifecycle(effect.moveInstance, adjustment);
  }
  for (CombatantInstance* target : *targets) target->CleanupExpiredModsAndMoves();
}

std::string ModifyTickLifecycleAbility::OnValidate() const {
  std::string text = ValidateType("\n") + ValidateStat("\n");
  if (AdjustmentValue < 1) text += "• Adjustment Value needs to be non-negative.\n";
  if (AdjustmentAction == AdjustmentActionType::None) text += "• Adjustment Action needs to be defined.\n";
  return text;
}
