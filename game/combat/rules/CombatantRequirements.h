#pragma once

#include "game/combat/rules/Enums.h"
#include "game/combat/rules/Requirement.h"
#include "game/profile/SuperteamInstance.h"

// What a combatant is or has. These two ask only the actor, whatever their own requirements say.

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
