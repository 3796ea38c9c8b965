#include "game/combat/rules/CombatantRequirements.h"

#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"

static const Json::Registered<RoleRequirement> registeredRole;
static const Json::Registered<RankRequirement> registeredRank;

void RoleRequirement::Describe(::Type<RoleRequirement>& type) {
  type.Base<Requirement>();
  JSON_FIELDS(RoleRequirement, Role);
}

bool RoleRequirement::MeetsRequirement(MoveExecutionInfo& execInfo) const {
  const auto wanted = static_cast<int32_t>(Role);
  return (static_cast<int32_t>(execInfo.actor->Role()) & wanted) == wanted;
}

std::string RoleRequirement::GetDescription() const {
  return Type + "</b>: " + std::string(Json::NameOf(Role)) + " ";
}

void RankRequirement::Describe(::Type<RankRequirement>& type) {
  type.Base<Requirement>();
  JSON_FIELDS(RankRequirement, ConditionalType, Rank);
}

bool RankRequirement::IsMetBy(int32_t rank) const {
  return CombatUtils::CheckConditionalValue(static_cast<float>(rank), static_cast<float>(Rank),
                                            ConditionalType);
}

bool RankRequirement::MeetsRequirement(MoveExecutionInfo& execInfo) const {
  return IsMetBy(execInfo.actor->Rank());
}

std::string RankRequirement::GetDescription() const {
  return Type + "</b>: " + std::string(Json::NameOf(ConditionalType)) + " " + std::to_string(Rank) + " ";
}
