#include "game/combat/rules/TransferringAbilities.h"

#include "game/combat/rules/AbilityFactory.h"
#include "game/combat/rules/AppliedEffectAbilities.h"
#include "game/combat/rules/ApplyModifierAbility.h"
#include "game/combat/rules/CharacterModifier.h"
#include "game/combat/rules/MoveInstance.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<StealModifierAbility> registeredSteal;
static const Json::Registered<CopyModifierAbility> registeredCopy;

namespace {

AbilityHistory Give(const CombatantModifierPair& effect, CombatantInstance& recipient, bool clone,
                    const MoveExecutionInfo& execInfo) {
  LifecycleInstance instance = effect.characterModifier ? effect.characterModifier->LifecycleInstance
                                                        : effect.moveInstance->LifecycleInstance;
  if (instance.owner == effect.combatantInstance) instance.owner = &recipient;
  if (&recipient == execInfo.actor && execInfo.executionType == MoveExecutionType::Selected &&
      &recipient != execInfo.priorityTarget) {
    instance.currentTicks = AddPoints(instance.currentTicks, 1);  // the end of this turn does not count
  }

  AbilityExecutionResultType result;
  if (effect.characterModifier) {
    const CharacterModifier& given = *effect.characterModifier;
    result = ApplyModifierAbility::CheckImmunity(*given.Modifier, recipient, false);
    if (result == AbilityExecutionResultType::Hit) {
      recipient.AddModifier(given.Modifier, given.Lifecycle, instance);
    }
  } else {
    result = ApplyMoveCombatAbility::CheckImmunity(*effect.moveInstance->MoveData(), recipient);
    if (result == AbilityExecutionResultType::Hit) {
      const std::shared_ptr<MoveInstance> move =
          clone ? std::make_shared<MoveInstance>(effect.moveInstance->MoveData()) : effect.moveInstance;
      move->LifecycleInstance = instance;
      recipient.AddAppliedMove(move);
    }
  }
  return AbilityFactory::GenerateAbilityHistory(effect, result, recipient);
}

}  // namespace

void TransferringAbility::Describe(::Type<TransferringAbility>& type) {
  type.Base<CombatAbility>();
  type.Base<EffectChoice>();
  JSON_FIELDS(TransferringAbility, ApplyTo, ApplyPerCharacter);
}

void StealModifierAbility::Describe(::Type<StealModifierAbility>& type) {
  type.Base<TransferringAbility>();
  type.Field("AmountToSteal", &StealModifierAbility::Amount);
  type.Field("StealPerCharacter", &StealModifierAbility::PerCharacter);
}

void CopyModifierAbility::Describe(::Type<CopyModifierAbility>& type) {
  type.Base<TransferringAbility>();
  type.Field("AmountToCopy", &CopyModifierAbility::Amount);
  type.Field("CopyPerCharacter", &CopyModifierAbility::PerCharacter);
}

void TransferringAbility::OnExecute(const RuleList<Modifier>&, MoveExecutionInfo& execInfo,
                                    AbilityHistoryList& results) const {
  const Borrowed<CombatantList> bearers;
  FindNormalTargets(execInfo, *bearers);
  const Borrowed<CombatantModifierPairs> effects;
  CombatSimHelpers::GetModifiersFromCombatants(*bearers, Filter(Steals(), !Steals()), Amount, PerCharacter,
                                               *effects);
  ReachWith(0, *bearers, execInfo, results);

  if (Steals()) {  // copying works even if the target dodges
    std::erase_if(*effects, [&](const CombatantModifierPair& effect) {
      return !execInfo.targetHitList.IsOnTop(effect.combatantInstance);
    });
    for (const CombatantModifierPair& effect : *effects) effect.TakeOff();
  }
  HandOver(*effects, execInfo, results);
}

void TransferringAbility::HandOver(const CombatantModifierPairs& effects, MoveExecutionInfo& execInfo,
                                   AbilityHistoryList& results) const {
  const Borrowed<CombatantList> recipients;
  CombatSimHelpers::GetTargetsFromExecInfo(execInfo, ApplyTo, *recipients);
  std::erase_if(*recipients, [](const CombatantInstance* recipient) { return recipient->IsDead(); });
  if (recipients->empty()) return;
  if (ApplyPerCharacter) {
    for (const CombatantModifierPair& effect : effects) {
      for (CombatantInstance* recipient : *recipients) {
        results.push_back(Give(effect, *recipient, true, execInfo));
      }
    }
    return;
  }
  for (size_t i = effects.size(); i-- > 0;) {
    results.push_back(Give(effects[i], *CombatUtils::PickByBattleChance(*recipients), !Steals(), execInfo));
  }
}

// Returns only the first mistake.
std::string TransferringAbility::OnValidate() const {
  if (std::string wrongType = ValidateType(""); !wrongType.empty()) return wrongType;
  if (Amount >= 1) return ValidateStat("");
  return Steals() ? "'Amount To Steal' must be a positive value."
                  : "'Amount To Copy' must be a positive value.";
}

std::string TransferringAbility::GetDescription() const {
  const std::string effects = SpecifyModType ? DescribeSetting(ModifierType) : DescribeSetting(ModifierTag);
  return DescribeRule(Type, TargetType, Amount, effects, PerCharacter ? "Per enemy to" : "to", ApplyTo,
                      ApplyPerCharacter ? "Per" : "");
}
