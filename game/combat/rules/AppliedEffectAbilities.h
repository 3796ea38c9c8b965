#pragma once

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/rules/EffectChoice.h"

// Applies a move to its targets that acts by itself, such as bleeding, until its lifecycle ends.
class ApplyMoveCombatAbility final : public CombatAbility {
 public:
  static constexpr std::string_view TypeID = "ApplyMoveCombatAbility";

  ::MoveId MoveId;

  std::string_view GetChoreographyText(const MoveData& moves) const override;
  std::string_view GetChoreographyTextColorConfigName(const MoveData& moves) const override;
  std::string GetDescription() const override;

  static AbilityExecutionResultType CheckImmunity(const MoveModel& move, const CombatantInstance& target);

  static void Describe(::Type<ApplyMoveCombatAbility>& type);

 private:
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override;
  std::string OnValidate() const override;
};

// Abilities that remove applied effects. They choose the effects from all targets together, before the rolls
// for who is hit. If a target dodges, the effects that were chosen from it stay.
class RemovingAbility : public CombatAbility {
 public:
  int32_t AmountToRemove = 0;
  bool ApplyPerCharacter = false;

 private:
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const final;
  virtual void Choose(const CombatantList& targets, CombatantModifierPairs& chosen) const = 0;
};

class RemoveMoveCombatAbility final : public RemovingAbility {
 public:
  static constexpr std::string_view TypeID = "RemoveMoveCombatAbility";

  ::MoveId MoveId;

  std::string GetDescription() const override;

  static void Describe(::Type<RemoveMoveCombatAbility>& type);

 private:
  void Choose(const CombatantList& targets, CombatantModifierPairs& chosen) const override;
  std::string OnValidate() const override;
};

class RemoveByTagAbility final : public RemovingAbility {
 public:
  static constexpr std::string_view TypeID = "RemoveByTagAbility";

  StatusEffectTagOptions ModifierTag = StatusEffectTagOptions::Buff;

  std::string GetDescription() const override;

  static void Describe(::Type<RemoveByTagAbility>& type);

 private:
  void Choose(const CombatantList& targets, CombatantModifierPairs& chosen) const override;
  std::string OnValidate() const override;
};

class RemoveModifierOrMoveAbility final : public RemovingAbility, public EffectChoice {
 public:
  static constexpr std::string_view TypeID = "RemoveModifierOrMoveAbility";

  std::string GetDescription() const override;

  static void Describe(::Type<RemoveModifierOrMoveAbility>& type);

 private:
  void Choose(const CombatantList& targets, CombatantModifierPairs& chosen) const override;
  std::string OnValidate() const override;
};
