#include "game/combat/rules/AppliedEffectAbilities.h"

#include "game/combat/rules/MoveData.h"
#include "game/combat/rules/MoveInstance.h"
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
  FindTargets(execInfo, *targets);
  std::erase_if(*targets, [&](const CombatantInstance* target) {
    return target->CanNotBeTargetedByNormalCombatAbility() || !target->LoadMoveFromCache(MoveId);
  });
  Reach(*targets, execInfo, results, [&](CombatantInstance& target) -> ExecutionHistory {
    const std::shared_ptr<MoveInstance> move = target.LoadMoveFromCache(MoveId);
    const AbilityExecutionResultType result = CheckImmunity(*move, target);
    if (result != AbilityExecutionResultType::Hit) return {result, 0, {}};
    const Lifecycle& lifecycle = *move->MoveData()->LifeCycle;
    move->LifecycleInstance.owner = CombatSimHelpers::GetLifecycleOwner(lifecycle, execInfo.actor, &target);
    if (&target == execInfo.actor && lifecycle.CountsAfter(execInfo.executionType)) {
      ++move->LifecycleInstance.currentTicks;
    }
    target.AddAppliedMove(move);
    return {};
  });
}

AbilityExecutionResultType ApplyMoveCombatAbility::CheckImmunity(const MoveInstance& move,
                                                                 const CombatantInstance& target) {
  using enum BattleManager::ImmunityType;
  const StatusEffectTagType tag = move.MoveData()->StatusEffectTag;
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
  return Type + "</b>: " + std::string(Json::NameOf(TargetType)) + " " + MoveId + " ";
}

// --- removing

void RemovingAbility::OnExecute(const RuleList<Modifier>&, MoveExecutionInfo& execInfo,
                                AbilityHistoryList& results) const {
  const Borrowed<CombatantList> targets;
  FindTargets(execInfo, *targets);
  std::erase_if(*targets, [](const CombatantInstance* target) {
    return target->CanNotBeTargetedByNormalCombatAbility();
  });
  const std::vector<CombatantModifierPair> chosen = Choose(*targets);
  Reach(*targets, execInfo, results, [&](CombatantInstance& target) -> ExecutionHistory {
    for (const CombatantModifierPair& effect : chosen) {
      if (effect.combatantInstance != &target) continue;
      if (effect.characterModifier) target.RemoveModifier(effect.characterModifier);
      if (effect.moveInstance) target.RemoveMove(effect.moveInstance);
    }
    return {};
  });
}

void RemoveMoveCombatAbility::Describe(::Type<RemoveMoveCombatAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(RemoveMoveCombatAbility, MoveId, AmountToRemove, ApplyPerCharacter);
}

std::vector<CombatantModifierPair> RemoveMoveCombatAbility::Choose(const CombatantList& targets) const {
  if (MoveId.empty()) return {};
  return CombatSimHelpers::GetMovesFromCombatants(targets, MoveId, StatusEffectTagOptions::All,
                                                  AmountToRemove, ApplyPerCharacter, true);
}

std::string RemoveMoveCombatAbility::OnValidate() const {
  std::string text;
  if (MoveId.empty()) text += "• Move ID field is not defined.\n";
  if (AmountToRemove < 1) text += "• Amount to remove field must be positive\n";
  return text;
}

std::string RemoveMoveCombatAbility::GetDescription() const {
  return Type + "</b>: " + std::string(Json::NameOf(TargetType)) + " " + MoveId + "(" +
         std::to_string(AmountToRemove) + ") " + (ApplyPerCharacter ? "Per character" : "");
}

void RemoveByTagAbility::Describe(::Type<RemoveByTagAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(RemoveByTagAbility, ModifierTag, AmountToRemove, ApplyPerCharacter);
}

std::vector<CombatantModifierPair> RemoveByTagAbility::Choose(const CombatantList& targets) const {
  return CombatSimHelpers::GetModifiersFromCombatants(targets, {.tag = ModifierTag, .forRemoval = true},
                                                      AmountToRemove, ApplyPerCharacter);
}

std::string RemoveByTagAbility::OnValidate() const {
  return AmountToRemove < 1 ? "• Amount to remove field must be positive\n" : "";
}

std::string RemoveByTagAbility::GetDescription() const {
  return Type + "</b>: " + std::string(Json::NameOf(TargetType)) + " " +
         std::string(Json::NameOf(ModifierTag)) + "(" + std::to_string(AmountToRemove) + ") " +
         (ApplyPerCharacter ? "Per " : "");
}

void RemoveModifierOrMoveAbility::Describe(::Type<RemoveModifierOrMoveAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(RemoveModifierOrMoveAbility, ModifierTag, ModifierKind, SpecifyModType, ModifierType,
              ModifierStat, AmountToRemove, ApplyPerCharacter);
}

std::vector<CombatantModifierPair> RemoveModifierOrMoveAbility::Choose(const CombatantList& targets) const {
  return CombatSimHelpers::GetModifiersFromCombatants(
      targets,
      {.tag = ModifierTag,
       .kind = ModifierKind,
       .modifierType = SpecifyModType ? std::string_view(ModifierType) : std::string_view(),
       .stat = ModifierStat,
       .forRemoval = true},
      AmountToRemove, ApplyPerCharacter);
}

std::string RemoveModifierOrMoveAbility::OnValidate() const {
  std::string text;
  if (SpecifyModType && ModifierType.empty()) {
    text += "'Modifier Type' cannot be null if you select 'Specify Modifier Type'.\n";
  }
  if (AmountToRemove < 1) text += "'Amount To Remove' must be a positive value.\n";
  if (SpecifyModType && ModifierType == "StatModifier" && ModifierStat == HeroStat::None) {
    text +=
        "'Modifier Stat' cannot be 'None' if you select 'Specify Modifier Type' and set 'Modifier Type' to "
        "'StatModifier'\n";
  }
  return text;
}

std::string RemoveModifierOrMoveAbility::GetDescription() const {
  return Type + "</b>: " + std::string(Json::NameOf(TargetType)) + " ";
}
