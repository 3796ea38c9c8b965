#include "game/data/records/CharacterPrototype.h"

static const Json::Registered<CharacterPrototype> registered;

void CharacterPrototype::Describe(::Type<CharacterPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(CharacterPrototype, name, subname, damageType, combatantProtoID, supportedAbilities,
              BaseAbilitySet, SecondaryAbilitySet, TertiaryAbilitySet);
  type.Field("class", &CharacterPrototype::characterClass);
  type.Field("characterType", &CharacterPrototype::_characterType);
  type.Field("synergies", &CharacterPrototype::Synergies);
  type.Field("tags", &CharacterPrototype::Tags);
  type.Field("AIProfile", &CharacterPrototype::AIProfileID);

  JSON_FIELDS(CharacterPrototype, shardProtoId, shardUnlockCost, rankDetails, expCurve, costLocked,
              costUnlocked, unlockItem, showInStore, storeSprite);

  JSON_FIELDS(CharacterPrototype, bioHeader, bioBody, bio, abilities, passive, alliance, allegiance,
              characterRevealCutscene);
  type.Field("powersSummary", &CharacterPrototype::powers);
  type.Field("relationships", &CharacterPrototype::Relationships);
  type.Field("affiliations", &CharacterPrototype::Affiliations);

  JSON_FIELDS(CharacterPrototype, TurnOffMeshesOnDestroy, DestroyedPrefabName, AttackerDestroyedEffectSets,
              DefenderDestroyedEffectSets);
  type.Field("healthBarOffsetX", &CharacterPrototype::HealthBarOffsetX);
  type.Field("healthBarOffsetY", &CharacterPrototype::HealthBarOffsetY);
  type.Field("healthBarOffsetZ", &CharacterPrototype::HealthBarOffsetZ);
  type.Field("tintRed", &CharacterPrototype::_tintRed);
  type.Field("tintGreen", &CharacterPrototype::_tintGreen);
  type.Field("tintBlue", &CharacterPrototype::_tintBlue);
}

void CharacterPrototype::OnSetup(const Json::Value& data, const ProtoDBManager&) {
  characterClass = AsEnum<BattleWords::CombatantType>(data["class"]);
  damageType = AsEnum<BattleWords::DamageType>(data["damageType"]);
}

std::optional<Color> CharacterPrototype::statusOverrideColor() const {
  if (!_tintRed || !_tintGreen || !_tintBlue) return std::nullopt;
  return Color{*_tintRed / 255.f, *_tintGreen / 255.f, *_tintBlue / 255.f};
}

bool CharacterPrototype::HasSynergyTag(std::string_view synergy) const {
  return std::ranges::find(Synergies, synergy) != Synergies.end();
}
