#include "game/combat/rules/ModifierRequirements.h"

#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<ModifierTypeRequirement> registeredType;
static const Json::Registered<ModifierTypeCombatantsRequirement> registeredTypeCombatants;
static const Json::Registered<ModifierAndTagRequirement> registeredMarkedModifier;

void ModifierTypeRequirement::Describe(::Type<ModifierTypeRequirement>& type) {
  type.Base<TargetRequirement>();
  JSON_FIELDS(ModifierTypeRequirement, ModifierType, Stat, CheckCondition, TargetCheckType);
  type.Field("ModifierCount", &ModifierTypeRequirement::WantedCount);
}

bool ModifierTypeRequirement::Counts(const Modifier& modifier) const {
  if (!modifier.DisplayStatusEffectIcon || modifier.Type != ModifierType) return false;
  const auto* stat = dynamic_cast<const StatModifier*>(&modifier);
  return !stat || stat->Stat == Stat;
}

std::ptrdiff_t ModifierTypeRequirement::Count(const CombatantInstance& combatant) const {
  return std::ranges::count_if(combatant.ModifierList(),
                               [&](const auto& entry) { return Counts(*entry->Modifier); });
}

std::string ModifierTypeRequirement::OnValidate() const {
  std::string text;
  if (ModifierType.empty()) text += "• Modifier type cannot be empty.\n";
  if (WantedCount < 0) text += "• Modifier count must be positive.\n";
  return text;
}

std::string ModifierTypeRequirement::GetDescription() const {
  return DescribeRule(Type, Targets(), Stat, CheckCondition, WantedCount);
}

void ModifierTypeCombatantsRequirement::Describe(::Type<ModifierTypeCombatantsRequirement>& type) {
  type.Base<ModifierTypeRequirement>();
  JSON_FIELDS(ModifierTypeCombatantsRequirement, MinCombatantsToPass);
}

bool ModifierTypeCombatantsRequirement::IsMetByAll(const CombatantList& combatants,
                                                   const MoveExecutionInfo& execInfo) const {
  if (TargetCheckType == TargetEvaluationType::AllCombatants) {
    return ModifierTypeRequirement::IsMetByAll(combatants, execInfo);
  }
  return CountMetBy(combatants, execInfo) >= Needed(MinCombatantsToPass, combatants);
}

std::string ModifierTypeCombatantsRequirement::GetDescription() const {
  return DescribeRule(Type, Targets(), Stat, CheckCondition, WantedCount, "Min:", MinCombatantsToPass);
}

void ModifierAndTagRequirement::Describe(::Type<ModifierAndTagRequirement>& type) {
  type.Base<ModifierTypeRequirement>();
  JSON_FIELDS(ModifierAndTagRequirement, Tag);
}

bool ModifierAndTagRequirement::Counts(const Modifier& modifier) const {
  return modifier.Tag == Tag && ModifierTypeRequirement::Counts(modifier);
}

std::string ModifierAndTagRequirement::GetDescription() const {
  return DescribeRule(Type, Targets(), "-", ModifierType, CheckCondition, WantedCount, Stat);
}
