#include "game/combat/rules/Requirement.h"

#include "game/combat/rules/Modifier.h"

void Requirement::Describe(::Type<Requirement>& type) {
  JSON_FIELDS(Requirement, Type, Modifiers, Requirements);
}

bool Requirement::AreMet(const RuleList<Requirement>& requirements, MoveExecutionInfo& execInfo) {
  for (const auto& requirement : requirements) {
    if (!requirement->MeetsRequirement(execInfo)) return false;
  }
  return true;
}

std::string Requirement::Validate(bool validateChildren) const {
  return (validateChildren ? ValidateChildren(*this) : "") + OnValidate();
}

std::shared_ptr<const Requirement> RequirementFactory::LoadRequirement(const Json::Value& record) {
  RuleReading reading;
  return LoadRule<Requirement>(record, reading);
}
