#pragma once

#include "game/cellar/RuleEnums.h"
#include "game/combat/rules/Requirement.h"
#include "game/combat/rules/StatusEffectRecord.h"

// A rule that adjusts something. In the list of a move or an ability, it changes what that does. Applied to a
// combatant, it is a status effect until its lifecycle ends. In the list of another modifier, it adds to that
// modifier's value.
class Modifier : public StatusEffectRecord {
 public:
  virtual ~Modifier() = default;

  std::string Type;
  StatusEffectTagType Tag = StatusEffectTagType::Buff;
  RuleList<Modifier> Modifiers;
  RuleList<Requirement> Requirements;

  // Checked for modifiers of moves and abilities, and for children, but not again for applied modifiers.
  bool CanApply(MoveExecutionInfo& execInfo) const { return Requirement::AreMet(Requirements, execInfo); }

  // Together with the type, these decide the icon and the texts of a status effect.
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

// The name of a kind of modifier, for rules that look for one.
struct ModifierTypeName : std::string {};

template <>
struct Json::FieldOf<ModifierTypeName> : Json::PlainField<ModifierTypeName> {
  static void Read(ModifierTypeName& field, const Value& value, Reading& reading);
  static Value Write(const ModifierTypeName& field) { return std::string_view(field); }
};

class ModifierFactory {
 public:
  // Null if "Type" names no modifier. `details` provides the icon and the name if they are missing.
  static std::shared_ptr<const Modifier> LoadModifier(const Json::Value& record,
                                                      const StatusEffectDetailsData* details = nullptr);
};
