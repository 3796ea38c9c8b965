#include "game/combat/rules/MoveModel.h"

#include "game/combat/rules/CombatantRequirements.h"
#include "game/combat/sim/AIAbilityPrototype.h"
#include "game/combat/sim/CombatUtils.h"

void MoveModel::Describe(Type<MoveModel>& type) {
  JSON_FIELDS(MoveModel, Id, Synergy, AbilityType, ExecutionType, InstigatorType, StatusEffectTag,
              CanNotBeRemoved, CanBeCopied, PassiveType, DisplayStatusEffectIcon, Cooldown, InitialCooldown,
              AIAbilityId, AbilityOrder, ChoreographyId, ShowInAbilitySelectList, Icon, Name, Description,
              VisibilityOrder, Abilities, Modifiers, Requirements, CommonUpgrades, AscensionUpgrades);
  type.Field("Pre-DeathAbility", &MoveModel::IsPreDeathMove);
  type.Field("Lifecycle", &MoveModel::LifeCycle);
}

bool MoveModel::IsLeaderMove() const {
  return std::ranges::any_of(Requirements, [](const auto& requirement) {
    const auto* role = dynamic_cast<const RoleRequirement*>(requirement.get());
    return role && role->Role == SuperteamInstance::SuperteamMemberRole::TeamLeader;
  });
}

bool MoveModel::IsLockedByRank(int32_t rank) const {
  return std::ranges::any_of(Requirements, [rank](const auto& requirement) {
    const auto* needed = dynamic_cast<const RankRequirement*>(requirement.get());
    return needed && !needed->IsMetBy(rank);
  });
}
