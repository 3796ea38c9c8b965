#pragma once

#include "game/combat/rules/CombatAbility.h"

// Makes each target run one of its own moves later, as a follow-up or to assist in an attack.
class QueueMoveCombatAbility final : public CombatAbility {
 public:
  static constexpr std::string_view TypeID = "QueueMoveCombatAbility";

  // The target of the queued move. By default, it is the same as for this move.
  JSON_MEMBER_ENUM(TargetOverrideType, Default, Caster, CasterTarget, RandomEnemy);

  ::MoveId MoveId;  // if empty, a move of MoveType is used
  AbilityMoveType MoveType = AbilityMoveType::Basic;
  TargetOverrideType TargetOverride = TargetOverrideType::Default;
  MoveExecutionType PhaseRequirement = MoveExecutionType::None;  // if set, only works in this event
  MoveExecutionType QueuedExecutionPhase = MoveExecutionType::None;
  bool IgnoreCooldown = false;
  bool UseAssistTargeting = false;  // nobody assists against an enemy that cannot be seen

  std::string GetDescription() const override;

  static void Describe(::Type<QueueMoveCombatAbility>& type);

 private:
  void OnExecute(const RuleList<Modifier>& moveMods, MoveExecutionInfo& execInfo,
                 AbilityHistoryList& results) const override;

  enum class Outcome { Hit, NoTarget, Cancelled };
  Outcome Queue(CombatantInstance& performer, const MoveExecutionInfo& execInfo) const;
  std::shared_ptr<MoveInstance> GetMove(const CombatantInstance& performer) const;
  CombatantInstance* GetPriorityTarget(const MoveExecutionInfo& execInfo, bool targetIsFriendly) const;
};
