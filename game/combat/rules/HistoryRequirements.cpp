#include "game/combat/rules/HistoryRequirements.h"

#include "game/combat/rules/StatModifier.h"

static const Json::Registered<AffectedByAbilityRequirement> registeredPastAbility;
static const Json::Registered<AffectedByApplyModifierRequirement> registeredModifier;
static const Json::Registered<AffectedByApplyStatModifierRequirement> registeredStatModifier;
static const Json::Registered<AffectedByModifierAndTagRequirement> registeredModifierAndTag;
static const Json::Registered<AffectedByApplyTagRequirement> registeredPastTag;

void HistoryRequirement::Describe(::Type<HistoryRequirement>& type) {
  type.Base<TargetRequirement>();
  type.Base<HistoryFilter>();
  JSON_FIELDS(HistoryRequirement, MinCombatantsToPass);
}

bool AffectedByApplyRequirement::IsMetBy(const CombatantInstance& combatant,
                                         const MoveExecutionInfo& execInfo) const {
  return execInfo.history && std::ranges::any_of(*execInfo.history, [&](const auto& move) {
           return Considers(*move) &&
                  std::ranges::any_of(move->abilityHistoryList, [&](const AbilityHistory& ability) {
                    return Reached(ability, combatant) && Suits(ability, combatant);
                  });
         });
}

bool HistoryRequirement::IsMetByAll(const CombatantList& combatants,
                                    const MoveExecutionInfo& execInfo) const {
  return CountMetBy(combatants, execInfo) >= Needed(MinCombatantsToPass, combatants);
}

std::string HistoryRequirement::DescribeWith(const std::string& wanted) const {
  return DescribeRule(Type, Targets(), DescribeSetting(wanted, AbilityResult), ExecutionType);
}

void AffectedByAbilityRequirement::Describe(::Type<AffectedByAbilityRequirement>& type) {
  type.Base<HistoryRequirement>();
  JSON_FIELDS(AffectedByAbilityRequirement, AbilityType);
}

bool AffectedByAbilityRequirement::IsMetBy(const CombatantInstance& combatant,
                                           const MoveExecutionInfo& execInfo) const {
  return WasAffectedByAbility(combatant, execInfo.TurnHistory(), AbilityType);
}

std::string AffectedByAbilityRequirement::OnValidate() const {
  return AbilityType.empty() ? "• Ability Type field cannot be empty.\n" : "";
}

void AffectedByApplyModifierRequirement::Describe(::Type<AffectedByApplyModifierRequirement>& type) {
  type.Base<AffectedByApplyRequirement>();
  JSON_FIELDS(AffectedByApplyModifierRequirement, ModifierType);
}

bool AffectedByApplyModifierRequirement::Suits(const AbilityHistory& ability,
                                               const CombatantInstance&) const {
  const Modifier* modifier = AppliedModifier(ability);
  return modifier && modifier->Type == ModifierType;
}

std::string AffectedByApplyModifierRequirement::OnValidate() const {
  return ModifierType.empty() ? "• Modifier Type field cannot be empty.\n" : "";
}

void AffectedByApplyStatModifierRequirement::Describe(::Type<AffectedByApplyStatModifierRequirement>& type) {
  type.Base<AffectedByApplyRequirement>();
  JSON_FIELDS(AffectedByApplyStatModifierRequirement, Stat);
}

bool AffectedByApplyStatModifierRequirement::Suits(const AbilityHistory& ability,
                                                   const CombatantInstance&) const {
  const auto* modifier = dynamic_cast<const StatModifier*>(AppliedModifier(ability));
  return modifier && modifier->Stat == Stat;
}

void AffectedByModifierAndTagRequirement::Describe(::Type<AffectedByModifierAndTagRequirement>& type) {
  type.Base<AffectedByApplyStatModifierRequirement>();
  JSON_FIELDS(AffectedByModifierAndTagRequirement, Tag);
}

bool AffectedByModifierAndTagRequirement::Suits(const AbilityHistory& ability,
                                                const CombatantInstance& combatant) const {
  return AffectedByApplyStatModifierRequirement::Suits(ability, combatant) &&
         AppliedModifier(ability)->Tag == Tag;
}

std::string AffectedByModifierAndTagRequirement::GetDescription() const {
  return DescribeRule(Type, Targets(),
                      DescribeSetting(Tag, DescribeSetting(Stat) + "-" + DescribeSetting(AbilityResult)),
                      ExecutionType);
}

void AffectedByApplyTagRequirement::Describe(::Type<AffectedByApplyTagRequirement>& type) {
  type.Base<AffectedByApplyRequirement>();
  JSON_FIELDS(AffectedByApplyTagRequirement, Tag);
}

bool AffectedByApplyTagRequirement::Suits(const AbilityHistory& ability,
                                          const CombatantInstance& combatant) const {
  return AppliedTag(ability, combatant) == Tag;
}
