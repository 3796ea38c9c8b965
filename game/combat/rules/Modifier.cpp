#include "game/combat/rules/Modifier.h"

void Modifier::Describe(::Type<Modifier>& type) {
  JSON_FIELDS(Modifier, Type, Tag, DisplayStatusEffectIcon, Icon, Name, Description, VisibilityOrder,
              CanNotBeRemoved, CanBeCopied, Modifiers, Requirements);
}

bool Modifier::HasModifierTypeInTree(std::string_view modifierType) const {
  if (Type == modifierType) return true;
  return std::ranges::any_of(Modifiers,
                             [&](const auto& child) { return child->HasModifierTypeInTree(modifierType); });
}

std::string Modifier::Validate(bool validateChildren) const {
  std::string text;
  if (validateChildren) {
    const auto isInvalid = [](const auto& child) { return !child->IsValid(true); };
    if (std::ranges::any_of(Requirements, isInvalid)) text += "• A child requirement is not valid.";
    if (std::ranges::any_of(Modifiers, isInvalid)) text += "• A child modifier is not valid.";
  }
  return text + OnValidate();
}
