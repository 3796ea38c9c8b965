#pragma once

#include "game/cellar/RuleEnums.h"
#include "game/combat/rules/Requirement.h"
#include "game/combat/rules/StatusEffectRecord.h"

// A rule that adjusts something. In the list of a move or an ability it shapes the work of that one; applied
// to a combatant it sits there as a status effect until its lifecycle ends; in the list of another modifier
// it adds to that one's value.
class Modifier : public StatusEffectRecord {
 public:
  virtual ~Modifier() = default;

  std::string Type;
  StatusEffectTagType Tag = StatusEffectTagType::Buff;
  RuleList<Modifier> Modifiers;
  RuleList<Requirement> Requirements;

  // Asked of the modifiers of moves and abilities, and of children; never again of what is applied.
  bool CanApply(MoveExecutionInfo& execInfo) const { return Requirement::AreMet(Requirements, execInfo); }

  // With the type these two choose the icon and the texts of a status effect.
  virtual std::string_view GetSubType() const { return {}; }
  virtual float GetValue() const { return 0; }

  bool HasModifierTypeInTree(std::string_view modifierType) const;
  bool WillApplyModifierOfType(MoveExecutionInfo& execInfo, std::string_view modifierType) const {
    return CanApply(execInfo) && Type == modifierType;
  }

  std::string Validate(bool validateChildren) const;
  bool IsValid(bool validateChildren) const { return Validate(validateChildren).empty(); }
  virtual std::string GetDescription() const { return Type + "</b> "; }

  static void Describe(::Type<Modifier>& type);
  virtual void OnLoad(const Json::Value& record, const StatusEffectDetailsData*) {
    ForgetWrongValues(record);
  }

 protected:
  virtual std::string OnValidate() const { return {}; }
};

// The name of a kind of modifier, in a rule that looks for such.
struct ModifierTypeName : std::string {};

template <>
struct Json::FieldOf<ModifierTypeName> : Json::PlainField<ModifierTypeName> {
  static void Read(ModifierTypeName& field, const Value& value, Reading& reading);
  static Value Write(const ModifierTypeName& field) { return std::string_view(field); }
};

class ModifierFactory {
 public:
  // Null if "Type" names no modifier. The details give it the icon and the name that it lacks.
  static std::shared_ptr<const Modifier> LoadModifier(const Json::Value& record,
                                                      const StatusEffectDetailsData* details = nullptr);
};
