#pragma once

#include "game/cellar/HeroStat.h"
#include "game/combat/rules/HistoryFilter.h"
#include "game/combat/rules/Modifier.h"

// Modifiers that narrow down an ability's targets. They always apply, whatever their requirements say.
class ITargetModifier : public Modifier {
 public:
  // Keeps only the targets that pass, each of them once.
  virtual void FilterTargets(CombatantList& availableTargets, const MoveExecutionInfo& execInfo) const = 0;

  static void Describe(::Type<ITargetModifier>& type) { type.Base<Modifier>(); }
};

// --- by what a candidate is or has now, or what has happened to it

class CandidateFilter : public ITargetModifier {
 public:
  void FilterTargets(CombatantList& availableTargets, const MoveExecutionInfo& execInfo) const final;

  static void Describe(::Type<CandidateFilter>& type) { type.Base<ITargetModifier>(); }

 private:
  virtual bool Keeps(const CombatantInstance& candidate, const MoveExecutionInfo& execInfo) const = 0;
};

// The first three look for status effects with their own tag, or with any tag if that is None.
class HasModifierTargetModifier final : public CandidateFilter {
 public:
  ModifierTypeName ModifierToCheck;
  HeroStat Stat = HeroStat::None;  // which stat a "StatModifier" has to change

  std::string GetDescription() const override { return DescribeRule(Type, ModifierToCheck, Stat); }

  static void Describe(::Type<HasModifierTargetModifier>& type);

 private:
  bool Keeps(const CombatantInstance& candidate, const MoveExecutionInfo& execInfo) const override;
  std::string OnValidate() const override;
};

class HasAppliedMoveTargetModifier final : public CandidateFilter {
 public:
  AbilityMoveType AbilityTypeToCheck = AbilityMoveType::Basic;

  std::string GetDescription() const override { return DescribeRule(Type, AbilityTypeToCheck); }

  static void Describe(::Type<HasAppliedMoveTargetModifier>& type);

 private:
  bool Keeps(const CombatantInstance& candidate, const MoveExecutionInfo& execInfo) const override;
};

class HasTagTargetModifier final : public CandidateFilter {
 public:
  static void Describe(::Type<HasTagTargetModifier>& type) { type.Base<CandidateFilter>(); }

 private:
  bool Keeps(const CombatantInstance& candidate, const MoveExecutionInfo& execInfo) const override;
};

class StatTargetModifier final : public CandidateFilter {
 public:
  HeroStat Stat = HeroStat::None;
  ConditionalOperationType ConditionalType = ConditionalOperationType::None;
  float StatValue = 0;
  StatScoringType ScoringType = StatScoringType::None;

  std::string GetDescription() const override {
    return DescribeRule(Type, Stat, ConditionalType, StatValue, ScoringType);
  }

  static void Describe(::Type<StatTargetModifier>& type);
  void OnLoad(const Json::Value& record, const StatusEffectDetailsData* details) override;

 private:
  bool Keeps(const CombatantInstance& candidate, const MoveExecutionInfo& execInfo) const override;
  std::string OnValidate() const override;
};

class AffectedByAbilityTargetModifier final : public CandidateFilter, public HistoryFilter {
 public:
  AbilityTypeName AbilityType;

  std::string GetDescription() const override;

  static void Describe(::Type<AffectedByAbilityTargetModifier>& type);

 private:
  bool Keeps(const CombatantInstance& candidate, const MoveExecutionInfo& execInfo) const override;
  std::string OnValidate() const override;
};

// Keeps candidates to which somebody tried to apply an effect with the tag, in any event, with any outcome.
class AffectedByTagTargetModifier : public CandidateFilter {
 public:
  StatusEffectTagType TagToCheck = StatusEffectTagType::Buff;

  std::string GetDescription() const override { return DescribeRule(Type, TagToCheck); }

  static void Describe(::Type<AffectedByTagTargetModifier>& type);

 private:
  bool Keeps(const CombatantInstance& candidate, const MoveExecutionInfo& execInfo) const final;
  virtual bool Considers(const MoveHistory&) const { return true; }
  virtual bool Reached(const AbilityHistory& ability, const CombatantInstance& candidate) const;
  std::string OnValidate() const final;
};

// The same, but only for certain events and outcomes.
class ReceivedTagTargetModifier final : public AffectedByTagTargetModifier, public HistoryFilter {
 public:
  static void Describe(::Type<ReceivedTagTargetModifier>& type);

 private:
  bool Considers(const MoveHistory& move) const override { return HistoryFilter::Considers(move); }
  bool Reached(const AbilityHistory& ability, const CombatantInstance& candidate) const override {
    return HistoryFilter::Reached(ability, candidate);
  }
};

// --- by what was applied to the members of a group

class GroupFilter : public ITargetModifier, public HistoryFilter {
 public:
  AbilityTargetType TargetType = AbilityTargetType::None;  // the group

  void FilterTargets(CombatantList& availableTargets, const MoveExecutionInfo& execInfo) const final;

  static void Describe(::Type<GroupFilter>& type);

 protected:
  std::string DescribeWith(std::string_view wanted) const;

 private:
  // Adds the candidates that pass because of this move.
  virtual void Keep(const MoveHistory& move, const CombatantList& candidates, const CombatantList& group,
                    CombatantList& kept) const = 0;
};

// Keeps candidates that have applied something to a member.
class GivingFilter : public GroupFilter {
 public:
  static void Describe(::Type<GivingFilter>& type) { type.Base<GroupFilter>(); }

 private:
  virtual bool Suits(const Modifier& modifier) const = 0;
  void Keep(const MoveHistory& move, const CombatantList& candidates, const CombatantList& group,
            CombatantList& kept) const final;
};

class AppliedModifierTargetModifier final : public GivingFilter {
 public:
  ModifierTypeName ModifierType;

  std::string GetDescription() const override { return DescribeWith(ModifierType); }

  static void Describe(::Type<AppliedModifierTargetModifier>& type);

 private:
  bool Suits(const Modifier& modifier) const override { return modifier.Type == ModifierType; }
  std::string OnValidate() const override;
};

class AppliedStatModifierTargetModifier final : public GivingFilter {
 public:
  HeroStat Stat = HeroStat::None;

  std::string GetDescription() const override { return DescribeWith(Json::NameOf(Stat)); }

  static void Describe(::Type<AppliedStatModifierTargetModifier>& type);

 private:
  bool Suits(const Modifier& modifier) const override;
};

// Keeps members to which something was applied.
class AppliedTagTargetModifier final : public GroupFilter {
 public:
  StatusEffectTagType AppliedTag = StatusEffectTagType::Buff;

  std::string GetDescription() const override { return DescribeWith(Json::NameOf(Tag)); }

  static void Describe(::Type<AppliedTagTargetModifier>& type);

 private:
  void Keep(const MoveHistory& move, const CombatantList& candidates, const CombatantList& group,
            CombatantList& kept) const override;
};
