#include "game/combat/rules/Modifier.h"

void Modifier::Describe(::Type<Modifier>& type) {
  type.Base<StatusEffectRecord>();
  JSON_FIELDS(Modifier, Type, Tag, Modifiers, Requirements);
}

bool Modifier::HasModifierTypeInTree(std::string_view modifierType) const {
  if (Type == modifierType) return true;
  return std::ranges::any_of(Modifiers,
                             [&](const auto& child) { return child->HasModifierTypeInTree(modifierType); });
}

std::string Modifier::Validate(bool validateChildren) const {
  return (validateChildren ? ValidateChildren(*this) : "") + OnValidate();
}

void Json::FieldOf<ModifierTypeName>::Read(ModifierTypeName& field, const Value& value, Reading& reading) {
  FieldOf<std::string>::Read(field, value, reading);
  if (!field.empty()) FindKind<Modifier>(field, reading);
}

std::shared_ptr<const Modifier> ModifierFactory::LoadModifier(const Json::Value& record,
                                                              const StatusEffectDetailsData* details) {
  RuleReading reading;
  const std::shared_ptr<Modifier> modifier = LoadRule<Modifier>(record, reading);
  if (modifier && details)
    modifier->TakeMissingFrom(*details, modifier->Type, modifier->GetSubType(), modifier->GetValue());
  return modifier;
}
