#pragma once

#include "game/cellar/BattleWords.h"
#include "game/cellar/RuleEnums.h"
#include "game/combat/rules/Requirement.h"
#include "game/combat/sim/MoveExecutionInfo.h"

// A condition on the combatants that a target type selects. Unless a class says otherwise, all of them have
// to meet it. So it is also met if there are none.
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

  // How many of the combatants found have to meet the condition.
  static std::ptrdiff_t Needed(BattleWords::CharactersAffectedType amount, const CombatantList& found);
  std::ptrdiff_t CountMetBy(const CombatantList& combatants, const MoveExecutionInfo& execInfo) const;
  std::string Targets() const;  // for descriptions
};

// Whether each combatant must have the wanted count, or all of them together.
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
