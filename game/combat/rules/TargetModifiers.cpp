#include "game/combat/rules/TargetModifiers.h"

#include "game/combat/rules/StatModifier.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatSimHelpers.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<HasModifierTargetModifier> registeredHasModifier;
static const Json::Registered<HasAppliedMoveTargetModifier> registeredHasAppliedMove;
static const Json::Registered<HasTagTargetModifier> registeredHasTag;
static const Json::Registered<StatTargetModifier> registeredTargetStat;
static const Json::Registered<AffectedByAbilityTargetModifier> registeredAffectedByAbility;
static const Json::Registered<AffectedByTagTargetModifier> registeredAffectedByTag;
static const Json::Registered<ReceivedTagTargetModifier> registeredReceivedTag;
static const Json::Registered<AppliedModifierTargetModifier> registeredAppliedModifier;
static const Json::Registered<AppliedStatModifierTargetModifier> registeredAppliedStatModifier;
static const Json::Registered<AppliedTagTargetModifier> registeredAppliedTag;

static bool HasTag(StatusEffectTagType tag, StatusEffectTagType wanted) {
  return wanted == StatusEffectTagType::None || tag == wanted;
}

// --- candidates

void CandidateFilter::FilterTargets(CombatantList& availableTargets,
                                    const MoveExecutionInfo& execInfo) const {
  const Borrowed<CombatantList> kept;
  for (CombatantInstance* candidate : availableTargets) {
    if (Keeps(*candidate, execInfo)) AddOnce(*kept, candidate);
  }
  availableTargets = *kept;
}

void HasModifierTargetModifier::Describe(::Type<HasModifierTargetModifier>& type) {
  type.Base<CandidateFilter>();
  type.Field("ModifierType", &HasModifierTargetModifier::ModifierToCheck);
  JSON_FIELDS(HasModifierTargetModifier, Stat);
}

bool HasModifierTargetModifier::Keeps(const CombatantInstance& candidate, const MoveExecutionInfo&) const {
  return std::ranges::any_of(candidate.ModifierList(), [&](const auto& entry) {
    return entry->Modifier->Type == ModifierToCheck && HasTag(entry->Modifier->Tag, Tag) &&
           (!entry->StatModifier || entry->StatModifier->Stat == Stat);
  });
}

std::string HasModifierTargetModifier::OnValidate() const {
  if (ModifierToCheck.empty()) return "• Modifier To Check field cannot be empty.\n";
  if (ModifierToCheck != "StatModifier" || Stat != HeroStat::None) return {};
  return "• Stat Modifier's HeroStat cannot be None.\n";
}

void HasAppliedMoveTargetModifier::Describe(::Type<HasAppliedMoveTargetModifier>& type) {
  type.Base<CandidateFilter>();
  JSON_FIELDS(HasAppliedMoveTargetModifier, AbilityTypeToCheck);
}

bool HasAppliedMoveTargetModifier::Keeps(const CombatantInstance& candidate, const MoveExecutionInfo&) const {
  return std::ranges::any_of(candidate.AppliedMoveList(), [&](const auto& move) {
    return HasTag(move->MoveData()->StatusEffectTag, Tag) &&
           (AbilityTypeToCheck == AbilityMoveType::All || move->Type() == AbilityTypeToCheck);
  });
}

bool HasTagTargetModifier::Keeps(const CombatantInstance& candidate, const MoveExecutionInfo&) const {
  return std::ranges::any_of(candidate.ModifierList(),
                             [&](const auto& entry) { return HasTag(entry->Modifier->Tag, Tag); }) ||
         std::ranges::any_of(candidate.AppliedMoveList(), [&](const auto& move) {
           return HasTag(move->MoveData()->StatusEffectTag, Tag);
         });
}

void StatTargetModifier::Describe(::Type<StatTargetModifier>& type) {
  type.Base<CandidateFilter>();
  JSON_FIELDS(StatTargetModifier, Stat, ConditionalType, StatValue, ScoringType);
}

void StatTargetModifier::OnLoad(const Json::Value& record, const StatusEffectDetailsData* details) {
  Modifier::OnLoad(record, details);
  Tag = StatusEffectTagType::None;
}

bool StatTargetModifier::Keeps(const CombatantInstance& candidate, const MoveExecutionInfo&) const {
  float current = 0, maximum = 0;
  CombatUtils::GetConditionalCombatantStat(candidate, Stat, current, maximum);
  return CombatUtils::CheckStatValues(current, maximum, ScoringType, ConditionalType, StatValue);
}

std::string StatTargetModifier::OnValidate() const {
  return Stat == HeroStat::None ? "• Stat cannot be None.\n" : "";
}

void AffectedByAbilityTargetModifier::Describe(::Type<AffectedByAbilityTargetModifier>& type) {
  type.Base<CandidateFilter>();
  type.Base<HistoryFilter>();
  JSON_FIELDS(AffectedByAbilityTargetModifier, AbilityType);
}

bool AffectedByAbilityTargetModifier::Keeps(const CombatantInstance& candidate,
                                            const MoveExecutionInfo& execInfo) const {
  return execInfo.history && WasAffectedByAbility(candidate, *execInfo.history, AbilityType);
}

std::string AffectedByAbilityTargetModifier::OnValidate() const {
  return AbilityType.empty() ? "• Affected By Ability Type field cannot be empty.\n" : "";
}

std::string AffectedByAbilityTargetModifier::GetDescription() const {
  return DescribeRule(Type, DescribeSetting(AbilityType, AbilityResult), ExecutionType);
}

void AffectedByTagTargetModifier::Describe(::Type<AffectedByTagTargetModifier>& type) {
  type.Base<CandidateFilter>();
  JSON_FIELDS(AffectedByTagTargetModifier, TagToCheck);
}

bool AffectedByTagTargetModifier::Keeps(const CombatantInstance& candidate,
                                        const MoveExecutionInfo& execInfo) const {
  return execInfo.history && std::ranges::any_of(*execInfo.history, [&](const auto& move) {
           return Considers(*move) &&
                  std::ranges::any_of(move->abilityHistoryList, [&](const AbilityHistory& ability) {
                    return Reached(ability, candidate) &&
                           HistoryFilter::AppliedTag(ability, candidate) == TagToCheck;
                  });
         });
}

bool AffectedByTagTargetModifier::Reached(const AbilityHistory& ability,
                                          const CombatantInstance& candidate) const {
  return std::ranges::find(ability.executionList, candidate.Id(), &ExecutionHistory::targetId) !=
         ability.executionList.end();
}

std::string AffectedByTagTargetModifier::OnValidate() const {
  return TagToCheck == StatusEffectTagType::None ? "• Tag To Check field is not defined.\n" : "";
}

void ReceivedTagTargetModifier::Describe(::Type<ReceivedTagTargetModifier>& type) {
  type.Base<AffectedByTagTargetModifier>();
  type.Base<HistoryFilter>();
}

// --- groups

void GroupFilter::Describe(::Type<GroupFilter>& type) {
  type.Base<ITargetModifier>();
  type.Base<HistoryFilter>();
  JSON_FIELDS(GroupFilter, TargetType);
}

void GroupFilter::FilterTargets(CombatantList& availableTargets, const MoveExecutionInfo& execInfo) const {
  const Borrowed<CombatantList> group, kept;
  CombatSimHelpers::GetTargetsFromExecInfo(execInfo, TargetType, *group);
  if (execInfo.history) {
    for (const auto& move : *execInfo.history) {
      if (Considers(*move)) Keep(*move, availableTargets, *group, *kept);
    }
  }
  availableTargets = *kept;
}

std::string GroupFilter::DescribeWith(std::string_view wanted) const {
  return DescribeRule(Type, TargetType, DescribeSetting(wanted, AbilityResult), ExecutionType);
}

void GivingFilter::Keep(const MoveHistory& move, const CombatantList& candidates, const CombatantList& group,
                        CombatantList& kept) const {
  CombatantInstance* giver = FindById(candidates, move.actorId);
  if (!giver) return;
  const bool gave = std::ranges::any_of(move.abilityHistoryList, [&](const AbilityHistory& ability) {
    const Modifier* modifier = AppliedModifier(ability);
    return modifier && Suits(*modifier) && std::ranges::any_of(group, [&](const CombatantInstance* member) {
             return Reached(ability, *member);
           });
  });
  if (gave) AddOnce(kept, giver);
}

void AppliedModifierTargetModifier::Describe(::Type<AppliedModifierTargetModifier>& type) {
  type.Base<GivingFilter>();
  JSON_FIELDS(AppliedModifierTargetModifier, ModifierType);
}

std::string AppliedModifierTargetModifier::OnValidate() const {
  return ModifierType.empty() ? "• Modifier Type field cannot be empty.\n" : "";
}

void AppliedStatModifierTargetModifier::Describe(::Type<AppliedStatModifierTargetModifier>& type) {
  type.Base<GivingFilter>();
  JSON_FIELDS(AppliedStatModifierTargetModifier, Stat);
}

bool AppliedStatModifierTargetModifier::Suits(const Modifier& modifier) const {
  const auto* stat = dynamic_cast<const StatModifier*>(&modifier);
  return stat && stat->Stat == Stat;
}

void AppliedTagTargetModifier::Describe(::Type<AppliedTagTargetModifier>& type) {
  type.Base<GroupFilter>();
  JSON_FIELDS(AppliedTagTargetModifier, AppliedTag);
}

void AppliedTagTargetModifier::Keep(const MoveHistory& move, const CombatantList& candidates,
                                    const CombatantList& group, CombatantList& kept) const {
  const auto consider = [&](std::string_view id) {
    CombatantInstance* candidate = FindById(candidates, id);
    if (!candidate || !FindById(group, id)) return;
    const bool received = std::ranges::any_of(move.abilityHistoryList, [&](const AbilityHistory& ability) {
      return Reached(ability, *candidate) && HistoryFilter::AppliedTag(ability, *candidate) == AppliedTag;
    });
    if (received) AddOnce(kept, candidate);
  };
  switch (TargetType) {
    case AbilityTargetType::None:
    case AbilityTargetType::EnemyAttacker:
    case AbilityTargetType::Caster:
    case AbilityTargetType::ParentAbilityHit:
      return consider(move.actorId);
    case AbilityTargetType::CasterTarget:
      return consider(move.targetId);
    default:
      consider(move.targetId);
      for (const CombatantSnapshot& snapshot : move.combatantSnapshots) consider(snapshot.CombatantID);
  }
}
