#include "game/combat/rules/TransferringAbilities.h"

#include "game/combat/rules/AppliedEffectAbilities.h"
#include "game/combat/rules/ApplyModifierAbility.h"
#include "game/combat/rules/CharacterModifier.h"
#include "game/combat/rules/MoveInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<StealModifierAbility> registeredSteal;
static const Json::Registered<CopyModifierAbility> registeredCopy;

namespace {

// Histories tell of a hand-over as if an ability had put the effect on its new bearer.
template <class T>
std::shared_ptr<T> StandIn() {
  const auto ability = std::make_shared<T>();
  ability->Type = T::TypeID;
  ability->TargetType = AbilityTargetType::EnemySingle;
  ability->AlwaysHit = true;
  ability->HitChance = ability->ExecutionChance = 100;
  return ability;
}

AbilityHistory GenerateAbilityHistory(const CombatantModifierPair& effect, AbilityExecutionResultType result,
                                      const CombatantInstance& target) {
  std::shared_ptr<const CombatAbility> ability;
  if (effect.characterModifier) {
    const auto applying = StandIn<ApplyModifierAbility>();
    applying->Modifier = effect.characterModifier->Modifier;
    ability = applying;
  } else {
    const auto applying = StandIn<ApplyMoveCombatAbility>();
    applying->MoveId = effect.moveInstance->Id();
    ability = applying;
  }
  return {.abilityType = ability->Type, .ability = ability, .executionList = {{result, 0, target.Id()}}};
}

AbilityHistory Give(const CombatantModifierPair& effect, CombatantInstance& recipient, bool clone,
                    const MoveExecutionInfo& execInfo) {
  LifecycleInstance instance = effect.characterModifier ? effect.characterModifier->LifecycleInstance
                                                        : effect.moveInstance->LifecycleInstance;
  if (instance.owner == effect.combatantInstance) instance.owner = &recipient;
  if (&recipient == execInfo.actor && execInfo.executionType == MoveExecutionType::Selected &&
      &recipient != execInfo.priorityTarget) {
    ++instance.currentTicks;
  }

  AbilityExecutionResultType result;
  if (effect.characterModifier) {
    const CharacterModifier& given = *effect.characterModifier;
    result = ApplyModifierAbility::CheckImmunity(*given.Modifier, recipient, false);
    if (result == AbilityExecutionResultType::Hit) {
      recipient.AddModifier(given.Modifier, given.Lifecycle, instance);
    }
  } else {
    result = ApplyMoveCombatAbility::CheckImmunity(*effect.moveInstance, recipient);
    if (result == AbilityExecutionResultType::Hit) {
      const std::shared_ptr<MoveInstance> move =
          clone ? recipient.LoadMoveFromCache(effect.moveInstance->Id()) : effect.moveInstance;
      move->LifecycleInstance = instance;
      recipient.AddAppliedMove(move);
    }
  }
  return GenerateAbilityHistory(effect, result, recipient);
}

}  // namespace

void TransferringAbility::Describe(::Type<TransferringAbility>& type) {
  type.Base<CombatAbility>();
  JSON_FIELDS(TransferringAbility, ModifierTag, ModifierKind, SpecifyModType, ModifierType, ModifierStat,
              ApplyTo, ApplyPerCharacter);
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
  FindTargets(execInfo, *bearers);
  std::erase_if(*bearers, [](const CombatantInstance* bearer) {
    return bearer->CanNotBeTargetedByNormalCombatAbility();
  });
  std::vector<CombatantModifierPair> effects = CombatSimHelpers::GetModifiersFromCombatants(
      *bearers,
      {.tag = ModifierTag,
       .kind = ModifierKind,
       .modifierType = SpecifyModType ? std::string_view(ModifierType) : std::string_view(),
       .stat = ModifierStat,
       .forRemoval = Steals(),
       .forCopy = !Steals()},
      Amount, PerCharacter);
  const Borrowed<CombatantList> hit;
  Reach(*bearers, execInfo, results, [&](CombatantInstance& bearer) -> ExecutionHistory {
    hit->push_back(&bearer);
    return {};
  });

  if (Steals()) {  // a copy succeeds even from those who dodge
    std::erase_if(effects, [&](const CombatantModifierPair& effect) {
      return std::ranges::find(*hit, effect.combatantInstance) == hit->end();
    });
    for (const CombatantModifierPair& effect : effects) {
      if (effect.characterModifier) effect.combatantInstance->RemoveModifier(effect.characterModifier);
      if (effect.moveInstance) effect.combatantInstance->RemoveMove(effect.moveInstance);
    }
  }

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
    const int32_t chosen =
        execInfo.actor->Battle().Random().Range(0, static_cast<int32_t>(recipients->size()));
    results.push_back(Give(effects[i], *(*recipients)[chosen], !Steals(), execInfo));
  }
}

std::string TransferringAbility::OnValidate() const {
  if (SpecifyModType && ModifierType.empty()) {
    return "'Modifier Type' cannot be null if you select 'Specify Modifier Type'.";
  }
  if (Amount < 1) {
    return Steals() ? "'Amount To Steal' must be a positive value."
                    : "'Amount To Copy' must be a positive value.";
  }
  if (SpecifyModType && ModifierType == "StatModifier" && ModifierStat == HeroStat::None) {
    return "'Modifier Stat' cannot be 'None' if you select 'Specify Modifier Type' and set 'Modifier Type' "
           "to "
           "'StatModifier'";
  }
  return {};
}

std::string TransferringAbility::GetDescription() const {
  return Type + "</b>: " + std::string(Json::NameOf(TargetType)) + " " + std::to_string(Amount) + " " +
         (SpecifyModType ? ModifierType : std::string(Json::NameOf(ModifierTag))) + " " +
         (PerCharacter ? "Per enemy " : "") + "to " + std::string(Json::NameOf(ApplyTo)) + " " +
         (ApplyPerCharacter ? "Per" : "") + " ";
}
