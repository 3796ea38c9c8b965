#include "game/combat/rules/StatusModifiers.h"

static const Json::Registered<TauntModifier> registeredTaunt;
static const Json::Registered<InvisibilityModifier> registeredInvisibility;
static const Json::Registered<TrueSightModifier> registeredTrueSight;
static const Json::Registered<StunModifier> registeredStun;
static const Json::Registered<AbilityBlockModifier> registeredAbilityBlock;
static const Json::Registered<EnrageModifier> registeredEnrage;
static const Json::Registered<AwarenessModifier> registeredAwareness;
static const Json::Registered<ImmunityModifier> registeredImmunity;
static const Json::Registered<IgnoreShieldModifier> registeredIgnoreShield;

void ImmunityModifier::Describe(::Type<ImmunityModifier>& type) {
  type.Base<Modifier>();
  JSON_FIELDS(ImmunityModifier, ImmunityType);
}

std::string ImmunityModifier::GetDescription() const {
  return DescribeRule(Type, ImmunityType);
}

void IgnoreShieldModifier::Describe(::Type<IgnoreShieldModifier>& type) {
  type.Base<Modifier>();
  type.Field("IgnoreShieldValue", &IgnoreShieldModifier::Value);
}

std::string IgnoreShieldModifier::GetDescription() const {
  return Type + "</b>: " + (Value ? "True " : "False ");
}
