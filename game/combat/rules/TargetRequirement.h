#pragma once

#include "game/cellar/BattleWords.h"
#include "game/cellar/RuleEnums.h"
#include "game/combat/rules/Requirement.h"
#include "game/combat/sim/MoveExecutionInfo.h"

// A condition on the combatants whom a target type names: all of them have to meet it, if a kind does not say
// otherwise. So it is met, too, when there is nobody.
class TargetRequirement : public Requirement {
 public:
  AbilityTargetType TargetType = AbilityTargetType::None;
  TargetStatusType TargetStatus = TargetStatusType::Alive;

  bool MeetsRequirement(MoveExecutionInfo& execInfo) const final;

  static void Describe(::Type<TargetRequirement>& type);

 protected:
  virtual bool LooksAtStatus() const { return true; }
  virtual bool IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo& execInfo) const = 0;
  virtual bool IsMetByAll(const CombatantList& combatants, const MoveExecutionInfo& execInfo) const;

  // How many of those found are enough.
  static std::ptrdiff_t Needed(BattleWords::CharactersAffectedType amount, const CombatantList& found);
  std::ptrdiff_t CountMetBy(const CombatantList& combatants, const MoveExecutionInfo& execInfo) const;
  std::string Targets() const;  // for descriptions
};

// Whether each combatant is to have the wanted number of things, or all of them together.
JSON_ENUM(TargetEvaluationType, EachCombatant, AllCombatants);

class CountingRequirement : public TargetRequirement {
 public:
  ConditionalOperationType CheckCondition = ConditionalOperationType::None;
  int32_t WantedCount = 0;
  TargetEvaluationType TargetCheckType = TargetEvaluationType::EachCombatant;

 protected:
  virtual std::ptrdiff_t Count(const CombatantInstance& combatant) const = 0;
  bool IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo&) const final {
    return Suits(Count(combatant));
  }
  bool IsMetByAll(const CombatantList& combatants, const MoveExecutionInfo& execInfo) const override;

 private:
  bool Suits(std::ptrdiff_t count) const;
};
