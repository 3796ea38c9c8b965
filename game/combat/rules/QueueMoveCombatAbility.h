#pragma once

#include "game/combat/rules/CombatAbility.h"

// Has each of its targets run one of the target's own moves later: a follow-up, or help in an attack.
class QueueMoveCombatAbility final : public CombatAbility {
 public:
  static constexpr std::string_view TypeID = "QueueMoveCombatAbility";

  // Whom the queued move aims at. By default that is whom this move aims at.
  JSON_MEMBER_ENUM(TargetOverrideType, Default, Caster, CasterTarget, RandomEnemy);

  ::MoveId MoveId;  // empty: a move of the type
  AbilityMoveType MoveType = AbilityMoveType::Basic;
  TargetOverrideType TargetOverride = TargetOverrideType::Default;
  MoveExecutionType PhaseRequirement = MoveExecutionType::None;  // does nothing in any other event
  MoveExecutionType QueuedExecutionPhase = MoveExecutionType::None;
  bool IgnoreCooldown = false;
  bool UseAssistTargeting = false;  // nobody joins an attack on an enemy that cannot be seen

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
