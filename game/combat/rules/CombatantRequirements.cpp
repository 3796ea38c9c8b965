#include "game/combat/rules/CombatantRequirements.h"

#include "game/combat/rules/StatusModifiers.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<StatRequirement> registeredStat;
static const Json::Registered<TagRequirement> registeredTag;
static const Json::Registered<SynergyRequirement> registeredSynergy;
static const Json::Registered<CharacterTagRequirement> registeredCharacterTag;
static const Json::Registered<CharacterAffinityRequirement> registeredCharacterAffinity;
static const Json::Registered<RandomRollRequirement> registeredRandomRoll;
static const Json::Registered<RoleRequirement> registeredRole;
static const Json::Registered<RankRequirement> registeredRank;
static const Json::Registered<GearRequirement> registeredGear;
static const Json::Registered<CounterFilterRequirement> registeredCounterFilter;

template <class E>
static bool HasAllBits(E value, E wanted) {
  const auto bits = static_cast<int32_t>(wanted);
  return (static_cast<int32_t>(value) & bits) == bits;
}

// --- about the combatants that a target type selects

void StatRequirement::Describe(::Type<StatRequirement>& type) {
  type.Base<TargetRequirement>();
  JSON_FIELDS(StatRequirement, ConditionalType, Stat, StatValue, ScoringType, MinCombatantsToPass);
}

bool StatRequirement::IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo&) const {
  float current = 0, maximum = 0;
  CombatUtils::GetConditionalCombatantStat(combatant, Stat, current, maximum);
  return CombatUtils::CheckStatValues(current, maximum, ScoringType, ConditionalType, StatValue);
}

bool StatRequirement::IsMetByAll(const CombatantList& combatants, const MoveExecutionInfo& execInfo) const {
  return CountMetBy(combatants, execInfo) >= Needed(MinCombatantsToPass, combatants);
}

std::string StatRequirement::GetDescription() const {
  return DescribeRule(Type, Targets(), Stat, ConditionalType, StatValue, ScoringType,
                      "Min:", MinCombatantsToPass);
}

void TagRequirement::Describe(::Type<TagRequirement>& type) {
  type.Base<TargetRequirement>();
  JSON_FIELDS(TagRequirement, ModifierTag, CheckCondition);
  type.Field("ModifierCount", &TagRequirement::WantedCount);
}

std::ptrdiff_t TagRequirement::Count(const CombatantInstance& combatant) const {
  return std::ranges::count_if(combatant.ModifierList(),
                               [&](const auto& entry) {
                                 return entry->Modifier->DisplayStatusEffectIcon &&
                                        entry->Modifier->Tag == ModifierTag;
                               }) +
         std::ranges::count_if(combatant.AppliedMoveList(), [&](const auto& move) {
           return move->MoveData()->DisplayStatusEffectIcon &&
                  move->MoveData()->StatusEffectTag == ModifierTag;
         });
}

std::string TagRequirement::OnValidate() const {
  return WantedCount < 0 ? "• Modifier count must be positive.\n" : "";
}

std::string TagRequirement::GetDescription() const {
  return DescribeRule(Type, Targets(), ModifierTag, CheckCondition, WantedCount);
}

void SynergyRequirement::Describe(::Type<SynergyRequirement>& type) {
  type.Base<TargetRequirement>();
  JSON_FIELDS(SynergyRequirement, Synergy);
}

bool SynergyRequirement::IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo&) const {
  return std::ranges::find(combatant.Synergies(), Synergy) != combatant.Synergies().end();
}

std::string SynergyRequirement::OnValidate() const {
  return Synergy.empty() ? "• Synergy cannot be empty.\n" : "";
}

std::string SynergyRequirement::GetDescription() const {
  return DescribeRule(Type, Targets(), Synergy);
}

void CharacterTagRequirement::Describe(::Type<CharacterTagRequirement>& type) {
  type.Base<TargetRequirement>();
  JSON_FIELDS(CharacterTagRequirement, Tag);
}

bool CharacterTagRequirement::IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo&) const {
  return std::ranges::find(combatant.Tags(), Tag) != combatant.Tags().end();
}

std::string CharacterTagRequirement::OnValidate() const {
  return Tag.empty() ? "• Tag cannot be empty.\n" : "";
}

std::string CharacterTagRequirement::GetDescription() const {
  return DescribeRule(Type, TargetType, Tag);
}

void CharacterAffinityRequirement::Describe(::Type<CharacterAffinityRequirement>& type) {
  type.Base<TargetRequirement>();
  JSON_FIELDS(CharacterAffinityRequirement, DamageType);
}

bool CharacterAffinityRequirement::IsMetBy(const CombatantInstance& combatant,
                                           const MoveExecutionInfo&) const {
  return HasAllBits(combatant.DamageType(), DamageType);
}

std::string CharacterAffinityRequirement::GetDescription() const {
  return DescribeRule(Type, TargetType, DamageType);
}

// --- chance

void RandomRollRequirement::Describe(::Type<RandomRollRequirement>& type) {
  type.Base<Requirement>();
  JSON_FIELDS(RandomRollRequirement, RollChance);
}

bool RandomRollRequirement::MeetsRequirement(MoveExecutionInfo& execInfo) const {
  if (!CanApply(execInfo)) return true;
  return execInfo.actor->Battle().Random().Range(0, 100) <= RollChance;
}

std::string RandomRollRequirement::OnValidate() const {
  return RollChance < 1 || RollChance > 100 ? "• Roll Chance value must be between 1 and 100\n" : "";
}

std::string RandomRollRequirement::GetDescription() const {
  return DescribeRule(Type, RollChance);
}

// --- about the actor

void RoleRequirement::Describe(::Type<RoleRequirement>& type) {
  type.Base<Requirement>();
  JSON_FIELDS(RoleRequirement, Role);
}

bool RoleRequirement::MeetsRequirement(MoveExecutionInfo& execInfo) const {
  return HasAllBits(execInfo.actor->Role(), Role);
}

std::string RoleRequirement::GetDescription() const {
  return DescribeRule(Type, Role);
}

void RankRequirement::Describe(::Type<RankRequirement>& type) {
  type.Base<Requirement>();
  JSON_FIELDS(RankRequirement, ConditionalType, Rank);
}

bool RankRequirement::IsMetBy(int32_t rank) const {
  return CombatUtils::CheckConditionalValue(static_cast<float>(rank), static_cast<float>(Rank),
                                            ConditionalType);
}

bool RankRequirement::MeetsRequirement(MoveExecutionInfo& execInfo) const {
  return IsMetBy(execInfo.actor->Rank());
}

std::string RankRequirement::GetDescription() const {
  return DescribeRule(Type, ConditionalType, Rank);
}

void GearRequirement::Describe(::Type<GearRequirement>& type) {
  type.Base<Requirement>();
  JSON_FIELDS(GearRequirement, GearId, ConditionalType, TargetValue);
}

bool GearRequirement::MeetsRequirement(MoveExecutionInfo& execInfo) const {
  return CombatUtils::CheckConditionalValue(static_cast<float>(execInfo.actor->GetGearLevel(GearId)),
                                            static_cast<float>(TargetValue), ConditionalType);
}

std::string GearRequirement::GetDescription() const {
  return DescribeRule(Type, GearId, ConditionalType, TargetValue);
}

bool CounterFilterRequirement::MeetsRequirement(MoveExecutionInfo& execInfo) const {
  const CombatantInstance* attacker = execInfo.instigator;
  return !attacker || execInfo.actor->HasTrueSight() || attacker->HasModifier<TauntModifier>() ||
         !attacker->HasModifier<InvisibilityModifier>();
}
