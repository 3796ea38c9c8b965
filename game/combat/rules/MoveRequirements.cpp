#include "game/combat/rules/MoveRequirements.h"

#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<MoveRequirement> registeredMove;
static const Json::Registered<MoveUpgradeRequirement> registeredMoveUpgrade;
static const Json::Registered<AbilityRequirement> registeredAbility;
static const Json::Registered<ParentAbilityHitResultRequirement> registeredParentAbilityHitResult;

template <class Wanted>
static std::ptrdiff_t CountMoves(const CombatantInstance& combatant, MoveListConditionalCheck lists,
                                 Wanted wanted) {
  std::ptrdiff_t count = 0;
  if (lists != MoveListConditionalCheck::Applied) {
    count += std::ranges::count_if(combatant.MoveList(), wanted);
  }
  if (lists != MoveListConditionalCheck::Owned) {
    count += std::ranges::count_if(combatant.AppliedMoveList(), wanted);
  }
  return count;
}

void MoveRequirement::Describe(::Type<MoveRequirement>& type) {
  type.Base<TargetRequirement>();
  JSON_FIELDS(MoveRequirement, MoveId, MoveListToCheck, CheckCondition);
}

bool MoveRequirement::IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo&) const {
  const bool isPresent =
      CountMoves(combatant, MoveListToCheck, [&](const auto& move) { return move->Id() == MoveId; }) > 0;
  return isPresent == (CheckCondition == MoveConditionalCheck::Present);
}

std::string MoveRequirement::OnValidate() const {
  return MoveId.empty() ? "• Move Id cannot be empty.\n" : "";
}

std::string MoveRequirement::GetDescription() const {
  return DescribeRule(Type, Targets(), MoveListToCheck, MoveId, CheckCondition);
}

void MoveUpgradeRequirement::Describe(::Type<MoveUpgradeRequirement>& type) {
  type.Base<TargetRequirement>();
  JSON_FIELDS(MoveUpgradeRequirement, MoveId, UpgradeType, UpgradeLevel);
}

bool MoveUpgradeRequirement::IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo&) const {
  const auto& upgrades = combatant.MoveUpgrades();
  const auto upgrade =
      std::ranges::find(upgrades, std::string_view(MoveId), &CharacterInstance::MoveUpgradeInfo::MoveId);
  return upgrade != upgrades.end() && IsMetBy(upgrade->CommonLevel, upgrade->AscensionLevel);
}

std::string MoveUpgradeRequirement::OnValidate() const {
  std::string text;
  if (TargetType == AbilityTargetType::None) text += "• Target Type cannot be None.\n";
  if (MoveId.empty()) text += "• Move Id cannot be empty.\n";
  if (UpgradeLevel < 1) text += "• Upgrade Level must be greater than zero.\n";
  return text;
}

std::string MoveUpgradeRequirement::GetDescription() const {
  return DescribeRule(Type, Targets(), DescribeSetting(MoveId, UpgradeType), UpgradeLevel);
}

void AbilityRequirement::Describe(::Type<AbilityRequirement>& type) {
  type.Base<TargetRequirement>();
  JSON_FIELDS(AbilityRequirement, AbilityType, MoveListToCheck, CheckCondition, TargetCheckType);
  type.Field("MoveCount", &AbilityRequirement::WantedCount);
}

std::ptrdiff_t AbilityRequirement::Count(const CombatantInstance& combatant) const {
  return CountMoves(combatant, MoveListToCheck,
                    [&](const auto& move) { return move->HasAbilityType(AbilityType); });
}

std::string AbilityRequirement::OnValidate() const {
  return AbilityType.empty() ? "• Ability Type cannot be empty.\n" : "";
}

std::string AbilityRequirement::GetDescription() const {
  return DescribeRule(Type, AbilityType, TargetType, TargetStatus);
}

void ParentAbilityHitResultRequirement::Describe(::Type<ParentAbilityHitResultRequirement>& type) {
  type.Base<Requirement>();
  JSON_FIELDS(ParentAbilityHitResultRequirement, AbilityResult);
}

bool ParentAbilityHitResultRequirement::MeetsRequirement(MoveExecutionInfo& execInfo) const {
  if (!CanApply(execInfo)) return true;
  const std::span<const TargetHitInfo> hits = execInfo.targetHitList.Top();
  switch (AbilityResult) {
    case AbilityExecutionResultType::Hit:
      return !hits.empty();
    case AbilityExecutionResultType::Miss:
      return hits.empty();
    case AbilityExecutionResultType::CriticalHit:
      return std::ranges::find(hits, AbilityExecutionResultType::CriticalHit, &TargetHitInfo::Result) !=
             hits.end();
    default:
      return false;
  }
}

std::string ParentAbilityHitResultRequirement::GetDescription() const {
  return DescribeRule(Type, AbilityResult);
}
