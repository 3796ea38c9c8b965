#pragma once

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/rules/Lifecycle.h"

// Applies a modifier to its targets, for as long as the lifecycle lasts.
class ApplyModifierAbility final : public CombatAbility {
 public:
  static constexpr std::string_view TypeID = "ApplyModifierAbility";

  std::shared_ptr<const ::Modifier> Modifier;
  std::shared_ptr<const Lifecycle> ModifierLifecycle = std::make_shared<Lifecycle>();
  bool ApplyToDeadTargets = false;

  bool WillApplyModifier(MoveExecutionInfo& execInfo, std::string_view modifierType) const {
    return Modifier && Modifier->WillApplyModifierOfType(execInfo, modifierType);
  }

  bool TargetsEverybody() const override { return true; }
  std::string_view GetSubType() const override { return Modifier ? Modifier->GetSubType() : ""; }
  float GetValue() const override { return Modifier ? Modifier->GetValue() : 0; }
  std::string_view GetChoreographyText(const MoveData&) const override;
  std::string_view GetChoreographyTextColorConfigName(const MoveData&) const override;
  std::string GetDescription() const override;

  // Targets may be immune to buffs in general, or to what the modifier does. The first match is returned.
  static AbilityExecutionResultType CheckImmunity(const ::Modifier& modifier, const CombatantInstance& target,
                                                  bool buffsFirst);

  static void Describe(::Type<ApplyModifierAbility>& type);
  void OnLoad(const Json::Value& record, const StatusEffectDetailsData* details) override;

 private:
  void OnExecute(const RuleList<::Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override;
  std::string OnValidate() const override;
  int32_t SortModifiers(const RuleList<::Modifier>& moveMods, MoveExecutionInfo& execInfo,
                        RuleList<::Modifier>& children) const;
  std::shared_ptr<const ::Modifier> WithChildren(const RuleList<::Modifier>& children) const;
};
