#pragma once

#include "game/combat/rules/CombatAbility.h"
#include "game/combat/rules/Lifecycle.h"

// Puts a modifier on its targets, for as long as the lifecycle lasts.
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

  static void Describe(::Type<ApplyModifierAbility>& type);

 private:
  void OnExecute(const RuleList<::Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override;
  std::string OnValidate() const override;
  std::shared_ptr<const ::Modifier> WithModifiers(const RuleList<::Modifier>& moveMods,
                                                  MoveExecutionInfo& execInfo) const;
  AbilityExecutionResultType CheckImmunity(const CombatantInstance& target) const;
};
