#include "game/combat/rules/AppliedEffectAbilities.h"

#include "game/combat/rules/MoveData.h"
#include "game/combat/rules/MoveInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<ApplyMoveCombatAbility> registeredApply;
static const Json::Registered<RemoveMoveCombatAbility> registeredRemoveMove;
static const Json::Registered<RemoveByTagAbility> registeredRemoveByTag;
static const Json::Registered<RemoveModifierOrMoveAbility> registeredRemove;

// --- applying

void ApplyMoveCombatAbility::Describe(::Type<ApplyMoveCombatAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(ApplyMoveCombatAbility, MoveId);
}

void ApplyMoveCombatAbility::OnExecute(const RuleList<Modifier>&, MoveExecutionInfo& execInfo,
                                       AbilityHistoryList& results) const {
  const Borrowed<CombatantList> targets;
  FindNormalTargets(execInfo, *targets);
  const std::shared_ptr<const MoveModel> data = execInfo.actor->Battle().Moves().GetMoveById(MoveId);
  if (!data) targets->clear();
  Reach(*targets, execInfo, results, [&](CombatantInstance& target) -> ExecutionHistory {
    const AbilityExecutionResultType result = CheckImmunity(*data, target);
    if (result != AbilityExecutionResultType::Hit) return {result};
    const auto move = std::make_shared<MoveInstance>(data);
    move->LifecycleInstance = data->LifeCycle->Begin(execInfo, target);
    target.AddAppliedMove(move);
    return {};
  });
}

AbilityExecutionResultType ApplyMoveCombatAbility::CheckImmunity(const MoveModel& move,
                                                                 const CombatantInstance& target) {
  using enum BattleWords::ImmunityType;
  const StatusEffectTagType tag = move.StatusEffectTag;
  if (tag == StatusEffectTagType::Buff && target.IsImmuneToEffect(Buff)) {
    return AbilityExecutionResultType::NegativeImmune;
  }
  if (tag == StatusEffectTagType::Debuff && target.IsImmuneToEffect(Debuff)) {
    return AbilityExecutionResultType::PositiveImmune;
  }
  return AbilityExecutionResultType::Hit;
}

std::string_view ApplyMoveCombatAbility::GetChoreographyText(const MoveData& moves) const {
  const auto move = moves.GetMoveById(MoveId);
  if (!move || move->StatusEffectTag == StatusEffectTagType::None) return {};
  return move->StatusEffectTag == StatusEffectTagType::Buff ? "tf_mend_choreography_text"
                                                            : "tf_bleed_choreography_text";
}

std::string_view ApplyMoveCombatAbility::GetChoreographyTextColorConfigName(const MoveData& moves) const {
  const auto move = moves.GetMoveById(MoveId);
  return move && move->StatusEffectTag == StatusEffectTagType::Buff ? "Heal" : "Stunned";
}

std::string ApplyMoveCombatAbility::OnValidate() const {
  return MoveId.empty() ? "• Move ID field is not defined.\n" : "";
}

std::string ApplyMoveCombatAbility::GetDescription() const {
  return DescribeRule(Type, TargetType, MoveId);
}

// --- removing

void RemovingAbility::OnExecute(const RuleList<Modifier>&, MoveExecutionInfo& execInfo,
                                AbilityHistoryList& results) const {
  const Borrowed<CombatantList> targets;
  FindNormalTargets(execInfo, *targets);
  const Borrowed<CombatantModifierPairs> chosen;
  Choose(*targets, *chosen);
  ReachWith(0, *targets, execInfo, results);
  for (const CombatantModifierPair& effect : *chosen) {
    if (execInfo.targetHitList.IsOnTop(effect.combatantInstance)) effect.TakeOff();
  }
}

void RemoveMoveCombatAbility::Describe(::Type<RemoveMoveCombatAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(RemoveMoveCombatAbility, MoveId, AmountToRemove, ApplyPerCharacter);
}

void RemoveMoveCombatAbility::Choose(const CombatantList& targets, CombatantModifierPairs& chosen) const {
  CombatSimHelpers::GetMovesFromCombatants(targets, MoveId, StatusEffectTagOptions::All, AmountToRemove,
                                           ApplyPerCharacter, true, chosen);
}

std::string RemoveMoveCombatAbility::OnValidate() const {
  std::string text;
  if (MoveId.empty()) text += "• Move ID field is not defined.\n";
  if (AmountToRemove < 1) text += "• Amount to remove field must be positive\n";
  return text;
}

std::string RemoveMoveCombatAbility::GetDescription() const {
  return DescribeRule(Type, TargetType, DescribeSetting(MoveId, AmountToRemove)) +
         (ApplyPerCharacter ? "Per character" : "");
}

void RemoveByTagAbility::Describe(::Type<RemoveByTagAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(RemoveByTagAbility, ModifierTag, AmountToRemove, ApplyPerCharacter);
}

void RemoveByTagAbility::Choose(const CombatantList& targets, CombatantModifierPairs& chosen) const {
  CombatSimHelpers::GetModifiersFromCombatants(targets, {.tag = ModifierTag, .forRemoval = true},
                                               AmountToRemove, ApplyPerCharacter, chosen);
}

std::string RemoveByTagAbility::OnValidate() const {
  return AmountToRemove < 1 ? "• Amount to remove field must be positive\n" : "";
}

std::string RemoveByTagAbility::GetDescription() const {
  return DescribeRule(Type, TargetType, DescribeSetting(ModifierTag, AmountToRemove)) +
         (ApplyPerCharacter ? "Per " : "");
}

void RemoveModifierOrMoveAbility::Describe(::Type<RemoveModifierOrMoveAbility>& type) {
  type.Base<CombatAbility>();
  type.Base<EffectChoice>();
  JSON_FIELDS(RemoveModifierOrMoveAbility, AmountToRemove, ApplyPerCharacter);
}

void RemoveModifierOrMoveAbility::Choose(const CombatantList& targets, CombatantModifierPairs& chosen) const {
  CombatSimHelpers::GetModifiersFromCombatants(targets, Filter(true, false), AmountToRemove,
                                               ApplyPerCharacter, chosen);
}

std::string RemoveModifierOrMoveAbility::OnValidate() const {
  const char* amount = AmountToRemove < 1 ? "'Amount To Remove' must be a positive value.\n" : "";
  return ValidateType("\n") + amount + ValidateStat("\n");
}

std::string RemoveModifierOrMoveAbility::GetDescription() const {
  return DescribeRule(Type, TargetType);
}
