#include "game/combat/rules/ApplyModifierAbility.h"

#include "game/combat/rules/StatusModifiers.h"
#include "game/combat/rules/ValueModifiers.h"
#include "game/combat/sim/CombatSimHelpers.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<ApplyModifierAbility> registered;

void ApplyModifierAbility::Describe(::Type<ApplyModifierAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(ApplyModifierAbility, Modifier, ModifierLifecycle, ApplyToDeadTargets);
}

void ApplyModifierAbility::OnExecute(const RuleList<::Modifier>& moveMods, MoveExecutionInfo& execInfo,
                                     AbilityHistoryList& results) const {
  int32_t addedTicks = 0;
  const std::shared_ptr<const ::Modifier> modifier = WithModifiers(moveMods, execInfo, addedTicks);
  const Borrowed<CombatantList> targets;
  FindTargets(execInfo, *targets);
  if (!modifier) targets->clear();
  if (!ApplyToDeadTargets) {
    std::erase_if(*targets, [](const CombatantInstance* target) {
      return target->CanNotBeTargetedByNormalCombatAbility();
    });
  }

  Reach(*targets, execInfo, results, [&](CombatantInstance& target) -> ExecutionHistory {
    const AbilityExecutionResultType result = CheckImmunity(*modifier, target, true);
    if (result == AbilityExecutionResultType::Hit) {
      LifecycleInstance instance = ModifierLifecycle->GenerateInstance(
          CombatSimHelpers::GetLifecycleOwner(*ModifierLifecycle, execInfo.actor, &target));
      instance.currentTicks += addedTicks;
      if (&target == execInfo.actor && ModifierLifecycle->CountsAfter(execInfo.executionType)) {
        ++instance.currentTicks;
      }
      target.AddModifier(modifier, ModifierLifecycle, instance);
    }
    return {result, 0, {}};
  });
}

// The modifiers of the move and of the ability go on shaping the one that is applied: as its children. Those
// belong to this one use, so it gets a modifier of its own. Only those for its ticks are done here.
std::shared_ptr<const Modifier> ApplyModifierAbility::WithModifiers(const RuleList<::Modifier>& moveMods,
                                                                    MoveExecutionInfo& execInfo,
                                                                    int32_t& addedTicks) const {
  RuleList<::Modifier> children;
  for (const RuleList<::Modifier>* modifiers : {&moveMods, &Modifiers}) {
    for (const auto& modifier : *modifiers) {
      if (!modifier->CanApply(execInfo)) continue;
      if (const auto* ticks = dynamic_cast<const TickLifecycleModifier*>(modifier.get())) {
        addedTicks += ticks->GetAdjustmentValue(execInfo);
      } else {
        children.push_back(modifier);
      }
    }
  }
  if (!Modifier || children.empty()) return Modifier;
  const std::shared_ptr<::Modifier> own = CopyRule(*Modifier);
  std::ranges::move(children, std::back_inserter(own->Modifiers));
  return own;
}

AbilityExecutionResultType ApplyModifierAbility::CheckImmunity(const ::Modifier& modifier,
                                                               const CombatantInstance& target,
                                                               bool buffsFirst) {
  using enum BattleManager::ImmunityType;
  const bool refusesBuff = modifier.Tag == StatusEffectTagType::Buff && target.IsImmuneToEffect(Buff);
  if (refusesBuff && buffsFirst) return AbilityExecutionResultType::NegativeImmune;
  if ((modifier.Tag == StatusEffectTagType::Debuff && target.IsImmuneToEffect(Debuff)) ||
      (IsExactly<StunModifier>(modifier) && target.IsImmuneToEffect(Stun)) ||
      (IsExactly<EnrageModifier>(modifier) && target.IsImmuneToEffect(Enrage)) ||
      (IsExactly<AbilityBlockModifier>(modifier) && target.IsImmuneToEffect(AbilityBlock))) {
    return AbilityExecutionResultType::PositiveImmune;
  }
  return refusesBuff ? AbilityExecutionResultType::NegativeImmune : AbilityExecutionResultType::Hit;
}

std::string_view ApplyModifierAbility::GetChoreographyText(const MoveData&) const {
  if (!Modifier) return {};
  if (IsExactly<StunModifier>(*Modifier)) return "tf_stun_modifier_choreography_text";
  if (IsExactly<EnrageModifier>(*Modifier)) return "tf_enrage_modifier_choreography_text";
  if (IsExactly<AbilityBlockModifier>(*Modifier)) return "tf_silence_modifier_choreography_text";
  if (IsExactly<InvisibilityModifier>(*Modifier)) return "tf_invisibility_modifier_choreography_text";
  if (IsExactly<TauntModifier>(*Modifier)) return "tf_taunt_modifier_choreography_text";
  return {};
}

std::string_view ApplyModifierAbility::GetChoreographyTextColorConfigName(const MoveData&) const {
  return Modifier && Modifier->Tag == StatusEffectTagType::Buff ? "Heal" : "Stunned";
}

std::string ApplyModifierAbility::OnValidate() const {
  std::string text;
  if (!Modifier) text += "• Modifier field is not defined.\n";
  const std::string wrongModifier = Modifier ? Modifier->Validate(true) : "";
  if (!wrongModifier.empty()) text += "Modifier error(s)\n" + wrongModifier;
  const std::string wrongLifecycle = ModifierLifecycle->Validate();
  if (!wrongLifecycle.empty()) text += "Modifier Lifecycle error(s)\n" + wrongLifecycle;
  return text;
}

std::string ApplyModifierAbility::GetDescription() const {
  std::string text = Type + "</b> " + std::string(Json::NameOf(TargetType)) + " ";
  if (Modifier) text += "- <b>" + Modifier->GetDescription();
  return text + "( <b>" + ModifierLifecycle->GetDescription() + ") ";
}
