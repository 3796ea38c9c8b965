#include "game/combat/rules/ApplyModifierAbility.h"

#include "game/combat/rules/StatusModifiers.h"
#include "game/combat/rules/ValueModifiers.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<ApplyModifierAbility> registered;

void ApplyModifierAbility::Describe(::Type<ApplyModifierAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(ApplyModifierAbility, Modifier, ModifierLifecycle, ApplyToDeadTargets);
}

void ApplyModifierAbility::OnLoad(const Json::Value& record, const StatusEffectDetailsData* details) {
  if (!record["ApplyToDeadTargets"].IsBoolean()) ApplyToDeadTargets = false;
  if (details) Modifier = ModifierFactory::LoadModifier(record["Modifier"], details);
}

void ApplyModifierAbility::OnExecute(const RuleList<::Modifier>& moveMods, MoveExecutionInfo& execInfo,
                                     AbilityHistoryList& results) const {
  const Borrowed<RuleList<::Modifier>> children;
  const int32_t addedTicks = SortModifiers(moveMods, execInfo, *children);
  const Borrowed<CombatantList> targets;
  if (ApplyToDeadTargets) {
    FindTargets(execInfo, *targets);
  } else {
    FindNormalTargets(execInfo, *targets);
  }
  if (!Modifier) targets->clear();

  std::shared_ptr<const ::Modifier> applied;  // created for the first target that gets it
  Reach(*targets, execInfo, results, [&](CombatantInstance& target) -> ExecutionHistory {
    const AbilityExecutionResultType result = CheckImmunity(*Modifier, target, true);
    if (result != AbilityExecutionResultType::Hit) return {result};
    if (!applied) applied = WithChildren(*children);
    LifecycleInstance instance = ModifierLifecycle->Begin(execInfo, target);
    instance.currentTicks = AddPoints(instance.currentTicks, addedTicks);
    target.AddModifier(applied, ModifierLifecycle, instance);
    return {};
  });
}

// The modifiers of the move and of the ability become children of the applied modifier, and keep affecting
// it. Only those for its ticks are used up here. Returns the ticks that they add.
int32_t ApplyModifierAbility::SortModifiers(const RuleList<::Modifier>& moveMods, MoveExecutionInfo& execInfo,
                                            RuleList<::Modifier>& children) const {
  int32_t addedTicks = 0;
  for (const RuleList<::Modifier>* modifiers : {&moveMods, &Modifiers}) {
    for (const auto& modifier : *modifiers) {
      if (!modifier->CanApply(execInfo)) continue;
      if (const auto* ticks = dynamic_cast<const TickLifecycleModifier*>(modifier.get())) {
        addedTicks = AddPoints(addedTicks, ticks->GetAdjustmentValue(execInfo));
      } else {
        children.push_back(modifier);
      }
    }
  }
  return addedTicks;
}

// The children are only for this use, so they go into a copy of the modifier.
std::shared_ptr<const Modifier> ApplyModifierAbility::WithChildren(
    const RuleList<::Modifier>& children) const {
  if (children.empty()) return Modifier;
  const std::shared_ptr<::Modifier> own = CopyRule(*Modifier);
  own->Modifiers.insert(own->Modifiers.end(), children.begin(), children.end());
  return own;
}

AbilityExecutionResultType ApplyModifierAbility::CheckImmunity(const ::Modifier& modifier,
                                                               const CombatantInstance& target,
                                                               bool buffsFirst) {
  using enum BattleWords::ImmunityType;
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
  if (!wrongModifier.empty()) text += "Modifier error(s)\n" + wrongModifier + "\n";
  const std::string wrongLifecycle = ModifierLifecycle->Validate();
  if (!wrongLifecycle.empty()) text += "Modifier Lifecycle error(s)\n" + wrongLifecycle + "\n";
  return text;
}

std::string ApplyModifierAbility::GetDescription() const {
  std::string text = Type + "</b> " + DescribeSetting(TargetType) + " ";
  if (Modifier) text += "- <b>" + Modifier->GetDescription();
  return text + "( <b>" + ModifierLifecycle->GetDescription() + ") ";
}
