#pragma once

#include "game/combat/rules/RuleObject.h"

class Modifier;
struct MoveExecutionInfo;

// A condition on the state of a running battle. Moves, abilities and modifiers have lists of them, and act
// only when every one of a list is met.
//
// A requirement's own requirements say when it applies at all: most kinds begin their test with
//
//   if (!CanApply(execInfo)) return true;
class Requirement {
 public:
  virtual ~Requirement() = default;

  std::string Type;
  RuleList<Requirement> Requirements;
  RuleList<Modifier> Modifiers;  // carried along, read by nobody

  // May draw from the battle's generator, so the order in which requirements are asked matters.
  virtual bool MeetsRequirement(MoveExecutionInfo& execInfo) const = 0;
  bool CanApply(MoveExecutionInfo& execInfo) const { return AreMet(Requirements, execInfo); }

  // In order, up to the first that is not met.
  static bool AreMet(const RuleList<Requirement>& requirements, MoveExecutionInfo& execInfo);

  std::string Validate(bool validateChildren) const;
  bool IsValid(bool validateChildren) const { return Validate(validateChildren).empty(); }
  virtual std::string GetDescription() const = 0;

  static void Describe(::Type<Requirement>& type);

 protected:
  virtual std::string OnValidate() const { return {}; }
};

class RequirementFactory {
 public:
  // Null if "Type" names no requirement.
  static std::shared_ptr<const Requirement> LoadRequirement(const Json::Value& record);
};
