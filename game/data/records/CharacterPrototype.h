#pragma once

#include "engine/base/Math.h"
#include "game/cellar/BattleWords.h"
#include "game/data/records/Prototype.h"

class CombatantPrototype;
class ShardPrototype;

// A character: a hero that players can own, or one that only fights.
class CharacterPrototype : public Prototype {
 public:
  JSON_MEMBER_ENUM(Type, HERO, NPC);

  TextId name;
  TextId subname;
  BattleWords::CombatantType characterClass = BattleWords::CombatantType::Unset;
  BattleWords::DamageType damageType = BattleWords::DamageType::Unset;
  std::vector<std::string> Synergies;  // define the character's moves, bonds and team bonuses
  std::vector<std::string> Tags;
  AIProfileId AIProfileID;
  Lower<Id<CombatantPrototype>> combatantProtoID;
  std::vector<Lower<>> supportedAbilities;
  Lower<> BaseAbilitySet;
  Lower<> SecondaryAbilitySet;
  Lower<> TertiaryAbilitySet;

  // --- how players get and improve it
  Lower<Id<ShardPrototype>> shardProtoId;
  AtLeast<0> shardUnlockCost;
  std::vector<Lower<>> rankDetails;
  std::string expCurve;
  std::string costLocked;
  std::string costUnlocked;
  std::string unlockItem;
  bool showInStore = false;
  SpriteId storeSprite;

  // --- biography
  TextId bioHeader;
  TextId bioBody;
  TextId powers;
  TextId bio;
  TextId abilities;
  TextId passive;
  std::vector<Lower<TextId>> Relationships;
  std::vector<Lower<TextId>> Affiliations;
  std::string alliance;
  std::string allegiance;
  AssetId characterRevealCutscene;  // plays before the character's page first opens

  // --- in battle
  float HealthBarOffsetX = 0;
  float HealthBarOffsetY = 0;
  float HealthBarOffsetZ = 0;
  bool TurnOffMeshesOnDestroy = false;
  AssetId DestroyedPrefabName;  // replaces the defeated character
  std::vector<Lower<>> AttackerDestroyedEffectSets;
  std::vector<Lower<>> DefenderDestroyedEffectSets;

  Type CharacterType() const { return AsEnum<Type>(_characterType); }
  std::optional<Color> statusOverrideColor() const;
  bool HasSynergyTag(std::string_view synergy) const;

  static void Describe(::Type<CharacterPrototype>& type);

 private:
  void OnSetup(const Json::Value& data, const ProtoDBManager& protoDB) override;

  std::string _characterType;
  std::optional<int32_t> _tintRed, _tintGreen, _tintBlue;  // 0 to 255
};
