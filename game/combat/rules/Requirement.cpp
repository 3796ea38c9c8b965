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
  std::string text;
  if (validateChildren) {
    const auto isInvalid = [](const auto& child) { return !child->IsValid(true); };
    if (std::ranges::any_of(Requirements, isInvalid)) text += "• A child requirement is not valid.";
    if (std::ranges::any_of(Modifiers, isInvalid)) text += "• A child modifier is not valid.";
  }
  return text + OnValidate();
}

std::shared_ptr<const Requirement> RequirementFactory::LoadRequirement(const Json::Value& record) {
  RuleReading reading;
  return LoadRule<Requirement>(record, reading);
}
