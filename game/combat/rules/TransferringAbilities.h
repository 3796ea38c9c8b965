#pragma once

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/rules/EffectChoice.h"

// Gives status effects of its targets to other combatants.
class TransferringAbility : public CombatAbility, public EffectChoice {
 public:
  int32_t Amount = 0;
  bool PerCharacter = false;
  AbilityTargetType ApplyTo = AbilityTargetType::None;
  bool ApplyPerCharacter = false;  // all get everything; otherwise each effect goes to a random one

  virtual bool Steals() const = 0;
  std::string GetDescription() const override;

  static void Describe(::Type<TransferringAbility>& type);

 private:
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const final;
  void HandOver(const CombatantModifierPairs& effects, MoveExecutionInfo& execInfo,
                AbilityHistoryList& results) const;
  std::string OnValidate() const final;
};

class StealModifierAbility final : public TransferringAbility {
 public:
  static constexpr std::string_view TypeID = "StealModifierAbility";

  bool Steals() const override { return true; }

  static void Describe(::Type<StealModifierAbility>& type);
};

// The targets keep the effects, too.
class CopyModifierAbility final : public TransferringAbility {
 public:
  static constexpr std::string_view TypeID = "CopyModifierAbility";

  bool Steals() const override { return false; }

  static void Describe(::Type<CopyModifierAbility>& type);
};
