#pragma once

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/rules/TargetRequirement.h"

// Which moves of a combatant are searched: its own, those that abilities have applied to it, or both.
JSON_ENUM(MoveListConditionalCheck, Owned, Applied, All);

class MoveRequirement final : public TargetRequirement {
 public:
  JSON_MEMBER_ENUM(MoveConditionalCheck, Present, NotPresent);

  ::MoveId MoveId;
  MoveListConditionalCheck MoveListToCheck = MoveListConditionalCheck::Owned;
  MoveConditionalCheck CheckCondition = MoveConditionalCheck::Present;

  std::string GetDescription() const override;

  static void Describe(::Type<MoveRequirement>& type);

 private:
  bool IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo& execInfo) const override;
  std::string OnValidate() const override;
};

class MoveUpgradeRequirement final : public TargetRequirement {
 public:
  JSON_MEMBER_ENUM(MoveUpgradeType, Common, Ascension);

  ::MoveId MoveId;
  MoveUpgradeType UpgradeType = MoveUpgradeType::Common;
  int32_t UpgradeLevel = 0;  // or more

  bool IsMetBy(int32_t commonLevel, int32_t ascensionLevel) const {
    return (UpgradeType == MoveUpgradeType::Ascension ? ascensionLevel : commonLevel) >= UpgradeLevel;
  }
  std::string GetDescription() const override;

  static void Describe(::Type<MoveUpgradeRequirement>& type);

 private:
  bool IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo& execInfo) const override;
  std::string OnValidate() const override;
};

// Counts the moves that contain such an ability, at any depth. Abilities that a hero must learn do not count.
class AbilityRequirement final : public CountingRequirement {
 public:
  AbilityTypeName AbilityType;
  MoveListConditionalCheck MoveListToCheck = MoveListConditionalCheck::Owned;

  std::string GetDescription() const override;

  static void Describe(::Type<AbilityRequirement>& type);

 private:
  std::ptrdiff_t Count(const CombatantInstance& combatant) const override;
  std::string OnValidate() const override;
};

// For the children of an ability: checks their parent's result.
class ParentAbilityHitResultRequirement final : public Requirement {
 public:
  AbilityExecutionResultType AbilityResult = AbilityExecutionResultType::Hit;

  bool MeetsRequirement(MoveExecutionInfo& execInfo) const override;
  std::string GetDescription() const override;

  static void Describe(::Type<ParentAbilityHitResultRequirement>& type);
};
