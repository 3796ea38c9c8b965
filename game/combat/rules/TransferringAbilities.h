#pragma once

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/sim/CombatSimHelpers.h"

// Gives the status effects of its targets to others.
class TransferringAbility : public CombatAbility {
 public:
  StatusEffectTagOptions ModifierTag = StatusEffectTagOptions::Buff;
  ModifierKindOptions ModifierKind = ModifierKindOptions::All;
  bool SpecifyModType = false;
  std::string ModifierType;  // only if it is specified
  HeroStat ModifierStat = HeroStat::None;
  int32_t Amount = 0;
  bool PerCharacter = false;
  AbilityTargetType ApplyTo = AbilityTargetType::None;
  bool ApplyPerCharacter = false;  // everybody gets everything; else chance deals the effects out

  std::string GetDescription() const override;

  static void Describe(::Type<TransferringAbility>& type);

 private:
  virtual bool Steals() const = 0;
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const final;
  std::string OnValidate() const final;
};

class StealModifierAbility final : public TransferringAbility {
 public:
  static void Describe(::Type<StealModifierAbility>& type);

 private:
  bool Steals() const override { return true; }
};

// Leaves the effects where they are as well.
class CopyModifierAbility final : public TransferringAbility {
 public:
  static void Describe(::Type<CopyModifierAbility>& type);

 private:
  bool Steals() const override { return false; }
};
