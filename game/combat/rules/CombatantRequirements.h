#pragma once

#include "game/cellar/HeroStat.h"
#include "game/combat/rules/TargetRequirement.h"
#include "game/profile/SuperteamInstance.h"

class GearPrototype;

// Requirements about what a combatant is or has.

struct CharacterTag : std::string {
  static std::string_view What() { return "character with the tag"; }
};

class StatRequirement final : public TargetRequirement {
 public:
  ConditionalOperationType ConditionalType = ConditionalOperationType::None;
  HeroStat Stat = HeroStat::None;
  float StatValue = 0;
  StatScoringType ScoringType = StatScoringType::None;
  BattleWords::CharactersAffectedType MinCombatantsToPass = BattleWords::CharactersAffectedType::None;

  std::string GetDescription() const override;

  static void Describe(::Type<StatRequirement>& type);

 private:
  bool IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo& execInfo) const override;
  bool IsMetByAll(const CombatantList& combatants, const MoveExecutionInfo& execInfo) const override;
};

// Counts buffs or debuffs that show an icon.
class TagRequirement final : public CountingRequirement {
 public:
  StatusEffectTagType ModifierTag = StatusEffectTagType::Buff;

  std::string GetDescription() const override;

  static void Describe(::Type<TagRequirement>& type);

 private:
  std::ptrdiff_t Count(const CombatantInstance& combatant) const override;
  std::string OnValidate() const override;
};

class SynergyRequirement final : public TargetRequirement {
 public:
  SynergyName Synergy;

  std::string GetDescription() const override;

  static void Describe(::Type<SynergyRequirement>& type);

 private:
  bool IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo& execInfo) const override;
  std::string OnValidate() const override;
};

// These two also check dead combatants.
class CharacterTagRequirement final : public TargetRequirement {
 public:
  CharacterTag Tag;

  std::string GetDescription() const override;

  static void Describe(::Type<CharacterTagRequirement>& type);

 private:
  bool LooksAtStatus() const override { return false; }
  bool IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo& execInfo) const override;
  std::string OnValidate() const override;
};

class CharacterAffinityRequirement final : public TargetRequirement {
 public:
  BattleWords::DamageType DamageType = BattleWords::DamageType::Unset;

  std::string GetDescription() const override;

  static void Describe(::Type<CharacterAffinityRequirement>& type);

 private:
  bool LooksAtStatus() const override { return false; }
  bool IsMetBy(const CombatantInstance& combatant, const MoveExecutionInfo& execInfo) const override;
};

class RandomRollRequirement final : public Requirement {
 public:
  int32_t RollChance = 0;

  bool MeetsRequirement(MoveExecutionInfo& execInfo) const override;
  std::string GetDescription() const override;

  static void Describe(::Type<RandomRollRequirement>& type);

 private:
  std::string OnValidate() const override;
};

// All others check only the actor, whatever their own requirements say.

// The actor has all these roles in its team.
class RoleRequirement final : public Requirement {
 public:
  SuperteamInstance::SuperteamMemberRole Role{};

  bool MeetsRequirement(MoveExecutionInfo& execInfo) const override;
  std::string GetDescription() const override;

  static void Describe(::Type<RoleRequirement>& type);
};

class RankRequirement final : public Requirement {
 public:
  ConditionalOperationType ConditionalType = ConditionalOperationType::None;
  int32_t Rank = 0;

  bool IsMetBy(int32_t rank) const;
  bool MeetsRequirement(MoveExecutionInfo& execInfo) const override;
  std::string GetDescription() const override;

  static void Describe(::Type<RankRequirement>& type);
};

// Gear that the actor does not have counts as level 0.
class GearRequirement final : public Requirement {
 public:
  Id<GearPrototype> GearId;
  ConditionalOperationType ConditionalType = ConditionalOperationType::None;
  int32_t TargetValue = 0;

  bool MeetsRequirement(MoveExecutionInfo& execInfo) const override;
  std::string GetDescription() const override;

  static void Describe(::Type<GearRequirement>& type);
};

// The actor can see the target of its counterattack.
class CounterFilterRequirement final : public Requirement {
 public:
  bool MeetsRequirement(MoveExecutionInfo& execInfo) const override;
  std::string GetDescription() const override { return Type + "</b> "; }

  static void Describe(::Type<CounterFilterRequirement>& type) { type.Base<Requirement>(); }
};
