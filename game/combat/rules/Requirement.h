#pragma once

#include "game/combat/rules/RuleObject.h"

class Modifier;
struct MoveExecutionInfo;

// A condition on the state of a running battle. Moves, abilities and modifiers have lists of them, and only
// act if all requirements in a list are met.
//
// A requirement's own requirements decide whether it applies at all. So most kinds begin their test with:
//
//   if (!CanApply(execInfo)) return true;
class Requirement {
 public:
  virtual ~Requirement() = default;

  std::string Type;
  RuleList<Requirement> Requirements;
  RuleList<Modifier> Modifiers;  // loaded, but not used

  // May use the battle's random numbers, so the order in which requirements are checked matters.
  virtual bool MeetsRequirement(MoveExecutionInfo& execInfo) const = 0;
  bool CanApply(MoveExecutionInfo& execInfo) const { return AreMet(Requirements, execInfo); }

  // Checks them in order, and stops at the first that is not met.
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
