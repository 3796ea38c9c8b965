#pragma once

#include "game/cellar/HeroStat.h"
#include "game/combat/rules/Modifier.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/MoveExecutionInfo.h"

class MoveData;

using AbilityHistoryList = std::vector<AbilityHistory>;

// What a move does: each kind does one thing to its targets, then its child abilities run. Abilities belong
// to the design data and never change; the state of a run is in its MoveExecutionInfo.
class CombatAbility : public std::enable_shared_from_this<CombatAbility> {
 public:
  static constexpr int32_t MinHitChance = 0;
  static constexpr int32_t MaxHitChance = 100;

  virtual ~CombatAbility() = default;

  std::string Type;
  AbilityTargetType TargetType = AbilityTargetType::None;
  Within<MinHitChance, MaxHitChance, float> HitChance;
  bool AlwaysHit = false;
  Within<MinHitChance, MaxHitChance, float> ExecutionChance;
  StagingId ChoreographyId;
  RuleList<CombatAbility> Abilities;
  RuleList<Modifier> Modifiers;
  RuleList<Requirement> Requirements;

  virtual bool TargetsDead() const { return false; }
  // True if the ability gets living and dead combatants, and tells them apart itself.
  virtual bool TargetsEverybody() const { return false; }
  bool TargetsAoE() const;
  bool TargetsFriendly() const;

  // Together with the type, these decide the icon and the texts of a move that starts with this ability.
  virtual std::string_view GetSubType() const { return {}; }
  virtual float GetValue() const { return 0; }
  // The text that floats over the targets that were reached, and the name of its color.
  virtual std::string_view GetChoreographyText(const MoveData&) const { return {}; }
  virtual std::string_view GetChoreographyTextColorConfigName(const MoveData&) const { return "Stunned"; }
  void GetAbilityTypes(std::vector<std::string>& types) const;  // this one's, then the children's

  bool CanExecute(MoveExecutionInfo& execInfo) const { return Requirement::AreMet(Requirements, execInfo); }
  // Rolls whether the ability runs at all, then adds its results and those of its children.
  void Execute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
               AbilityHistoryList& results) const;
  void GetAffectedTargets(MoveExecutionInfo& execInfo, CombatantList& affectedTargets) const;
  // Kills the target, unless it is immune to death.
  AbilityHistory ApplyDeath(CombatantInstance& target) const;

  std::string Validate(bool validateChildren, bool preDeathActive) const;
  bool IsValid(bool validateChildren) const { return Validate(validateChildren, false).empty(); }
  virtual std::string GetDescription() const { return Type + "</b> "; }

  static void Describe(::Type<CombatAbility>& type);
  // Called after the fields have been read.
  virtual void OnLoad(const Json::Value& /*record*/, const StatusEffectDetailsData*) {}

 protected:
  // What this kind of ability does. It must push exactly one list of the targets that it hit onto the hit
  // stack, even if that is empty, because the children read it there.
  virtual void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                         AbilityHistoryList& results) const = 0;
  virtual std::string OnValidate() const { return {}; }

  // Steps that most kinds share.
  void FindTargets(MoveExecutionInfo& execInfo, CombatantList& targets) const;
  // The same without targets that only a few abilities can reach: the dead, and those who are about to die.
  void FindNormalTargets(MoveExecutionInfo& execInfo, CombatantList& targets) const;
  AbilityHistory NewHistory(size_t targets = 0) const;
  static void Record(AbilityHistory& history, ExecutionHistory reached, const CombatantInstance& target);
  bool RollHit(const MoveExecutionInfo& execInfo, const CombatantInstance& target) const;
  // Rolls for each target whether it is hit, and pushes those that are. `effect` returns the result and the
  // value for one target.
  template <class F>
  void Reach(const CombatantList& targets, MoveExecutionInfo& execInfo, AbilityHistoryList& results,
             F effect) const {
    const Borrowed<std::vector<TargetHitInfo>> hits;
    AbilityHistory history = NewHistory(targets.size());
    for (CombatantInstance* target : targets) {
      ExecutionHistory reached{.executionResult = AbilityExecutionResultType::Miss};
      if (RollHit(execInfo, *target)) {
        reached = effect(*target);
        hits->push_back({target, reached.executionResult});
      }
      Record(history, std::move(reached), *target);
    }
    execInfo.targetHitList.Push(*hits);
    if (!targets.empty()) results.push_back(std::move(history));
  }
  // For abilities that act only after all rolls have been made.
  void ReachWith(int32_t value, const CombatantList& targets, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const;

  // Calls `use` for each modifier of this kind whose requirements are met: first those of the move, then
  // those of the ability.
  template <class Kind, class F>
  void ForEachThatApplies(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo, F use) const {
    for (const RuleList<Modifier>* modifiers : {&moveMods, &Modifiers}) {
      for (const auto& modifier : *modifiers) {
        const auto* kind = dynamic_cast<const Kind*>(modifier.get());
        if (kind && kind->CanApply(execInfo)) use(*kind);
      }
    }
  }

  // An amount of damage or healing, with what the modifiers for its stat and for critical hits add.
  struct Strength {
    float statValue;
    float critChance = 0;
    float critDamage = 0;
  };
  Strength ProcessModifiers(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo, HeroStat stat,
                            float statValue) const;

 private:
  float CalculateExecutionChance(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo) const;
  float CalculateHitChance(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo) const;
};

// The name of a kind of ability, for rules that look for one.
struct AbilityTypeName : std::string {};

template <>
struct Json::FieldOf<AbilityTypeName> : Json::PlainField<AbilityTypeName> {
  static void Read(AbilityTypeName& field, const Value& value, Reading& reading);
  static Value Write(const AbilityTypeName& field) { return std::string_view(field); }
};
