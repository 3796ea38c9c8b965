#pragma once

#include "engine/base/Math.h"
#include "game/cellar/HeroStat.h"
#include "game/combat/rules/RuleObject.h"
#include "game/data/records/CharacterPrototype.h"
#include "game/data/tables/CharacterViewData.h"
#include "game/data/tables/HeroStatsData.h"
#include "json/Builder.h"

class AIAbilityPrototype;
class CombatantPrototype;
class GlobalConfigManager;
class MoveModel;
class Object;
class ProgressionDataManager;
class ProtoDBManager;
class ShardPrototype;
class XPItemPrototype;

// The design data about heroes. Code that reads a hero's record needs all of it.
struct DesignData {
  const ProtoDBManager& protoDB;
  const ProgressionDataManager& progression;
  const GlobalConfigManager& config;
  bool (*isPrestigeActive)() = [] { return false; };  // the server switches it on
};

// One hero as the server describes it: the player's own, an opponent's, or one that only fights. Changes made
// by the client last until the server sends the hero again.
class CharacterInstance {
 public:
  static constexpr const char* ServerCharacterController = "CharacterController";

  // How far a move is upgraded, on both of its tracks.
  struct MoveUpgradeInfo {
    ::MoveId MoveId;
    int32_t CommonLevel = 0;
    int32_t AscensionLevel = 0;

    static void Describe(Type<MoveUpgradeInfo>& type);
  };

  class CachedData;
  class SimpleCharacterInstance;

  CharacterInstance(const DesignData& design, const Json::Value& record);
  // Without the trained abilities and the AI's ability overrides.
  Json::Builder Save() const;

  const std::string& ID() const { return _id; }
  const std::string& ProtoID() const { return _protoId; }
  // Null if the design knows no such character.
  const std::shared_ptr<const CharacterPrototype>& GetPrototype() const { return _proto; }
  std::shared_ptr<const ShardPrototype> GetShardPrototype() const;     // what the next rank costs
  std::shared_ptr<const HeroStatsEntry> StatsRow(int32_t rank) const;  // null for a rank without a row
  std::string GetName() const;                                         // a text id
  BattleWords::DamageType GetDamageType() const;

  // --- progress
  int32_t Rank() const { return _rank; }  // 0: not unlocked
  int32_t Level() const { return _level; }
  int64_t XP() const { return _xp; }  // since the last level
  int32_t GearLevel() const { return _gearLevel; }
  const Json::OrderedMap<int32_t>& GearDictionary() const { return _gear; }
  std::vector<std::string> Gear() const;  // the ids of the pieces
  int32_t GetPieceOfGearLevel(std::string_view gearProtoId) const;
  int32_t AscendedTalentPoints() const { return _ascendedTalentPoints; }
  const std::vector<MoveUpgradeInfo>& MoveUpgrades() const { return _moveUpgrades; }
  const RuleList<MoveModel>& MoveList() const { return _moveList; }
  RuleList<MoveModel> GetLeaderMoves() const;

  bool IsUnlocked() const { return _rank > 0; }
  int32_t GetDisplayRank() const;  // starts again at 1 for ascended heroes
  bool IsReadyToAscend() const;
  bool IsAscended() const;
  int32_t GetMaxRank() const;
  bool IsMaxRank() const { return _rank == GetMaxRank(); }
  int32_t GetMaxLevel(int32_t playersMaxHeroLevel) const;
  bool CanLevelUp(int32_t playersMaxHeroLevel) const { return _level < GetMaxLevel(playersMaxHeroLevel); }
  bool CanGainXP(int32_t playersMaxHeroLevel) const { return CanLevelUp(playersMaxHeroLevel); }
  int64_t GetXPToPassLevel(int32_t level) const;  // 0 if it cannot be passed
  int64_t GetNextLevelXP() const { return GetXPToPassLevel(_level); }
  int64_t GetXPFromItem(const XPItemPrototype& item) const;

  void AddXP(int64_t xp, int32_t playersMaxHeroLevel);
  bool RankUp();

  // --- prestige and looks
  int32_t PrestigeCount() const;  // 0 while the server has prestige switched off
  float PrestigeMultiplier() const;
  const std::string& SkinName() const { return _skinName; }
  void SetSkinName(std::string name) { _skinName = std::move(name); }
  void SetNextSkin();
  CharacterViewData::Entry ViewEntry() const;  // may be null
  std::string GetPortrait() const;             // an asset's name; "" if there is no entry

  // --- stats
  float GetBaseStat(HeroStat stat) const { return GetBaseStat(stat, _rank, _level, PrestigeMultiplier()); }
  float GetBaseStat(HeroStat stat, int32_t rank, int32_t level, float prestigeMultiplier) const;
  float GetGearStat(HeroStat stat) const { return _gearStatsCache[static_cast<size_t>(stat)]; }
  float GetStat(HeroStat stat) const { return GetBaseStat(stat) + GetGearStat(stat); }
  float GetStat(HeroStat stat, int32_t rank, int32_t level, float prestigeMultiplier) const {
    return GetBaseStat(stat, rank, level, prestigeMultiplier) + GetGearStat(stat);
  }
  int32_t GetStatAsInt(HeroStat stat) const { return RoundToInt(GetStat(stat)); }
  int32_t GetStatAsInt(HeroStat stat, int32_t rank, int32_t level, float prestigeMultiplier) const {
    return RoundToInt(GetStat(stat, rank, level, prestigeMultiplier));
  }
  float GetBaseHP(int32_t rank, int32_t level, float prestigeMultiplier) const;
  float HPMod() const;
  int32_t GetMaxHP(int32_t rank, int32_t level) const;
  int32_t MaxHP() const { return GetMaxHP(_rank, _level); }
  int32_t GetPower() const { return GetPower(_rank, _level, PrestigeMultiplier()); }
  int32_t GetPower(int32_t rank, int32_t level, float prestigeMultiplier) const;
  std::shared_ptr<const CachedData> GenerateCachedData() const;

  // --- what the server may tune in an enemy
  const std::string& GetAIProfile() const;
  std::shared_ptr<const AIAbilityPrototype> GetAIAbilityPrototypeForMove(const MoveModel& move) const;

  static void Describe(Type<CharacterInstance>& type);

  // --- used only by tests so far
  std::shared_ptr<const CombatantPrototype> GetCombatantPrototype() const;
  BattleWords::CombatantType GetCombatClass() const;
  int64_t LastUpdated() const { return _lastUpdated; }
  int64_t LastBattle() const { return _lastBattle; }
  const std::vector<std::string>& TrainedAbilities() const { return _trainedAbilities; }
  int64_t GetMaxXPForRank(int32_t playersMaxHeroLevel) const {
    return GetXPToPassLevel(GetMaxLevel(playersMaxHeroLevel));
  }
  float GetXPPercent(int64_t bonusXP) const;
  void AddXPFromXPItem(const XPItemPrototype& item, int32_t playersMaxHeroLevel);
  void TrainAbility(const std::string& abilityId);
  void ClearAbilities() { _trainedAbilities.clear(); }
  void SetHeroicSkin() { _skinName = CharacterViewData::HEROIC_SKIN; }
  std::string GetModelPrefabAsset() const;                     // like GetPortrait
  void OnModelLoaded(Object& model, int32_t factionId) const;  // render/CharacterModel.cpp
  // For the last move of that type.
  std::shared_ptr<const AIAbilityPrototype> GetAIAbilityPrototypeForMoveType(AbilityMoveType type) const;

 private:
  using Stats = std::array<float, static_cast<size_t>(HeroStat::Any) + 1>;

  std::shared_ptr<const AIAbilityPrototype> AIAbilityOf(const MoveModel& move) const;
  float EnemyMultiplier(HeroStat stat) const;
  void CacheGearStats();
  void ProcessNpcMoveUpgrades(const Json::Value& record);

  DesignData _design;
  std::shared_ptr<const CharacterPrototype> _proto;
  std::string _id;
  std::string _protoId;
  int32_t _prestigeCount = 0;
  int32_t _rank = 0;
  int64_t _xp = 0;
  int32_t _level = 0;
  Json::OrderedMap<int32_t> _gear;  // the level of each piece
  int32_t _gearLevel = 0;
  int32_t _ascendedTalentPoints = 0;
  std::string _skinName;
  int64_t _lastUpdated = 0;
  int64_t _lastBattle = 0;
  std::vector<MoveUpgradeInfo> _moveUpgrades;
  std::vector<std::string> _trainedAbilities;
  float _npcStaminaModMultiplier = 1;
  float _npcStrengthModMultiplier = 1;
  float _npcAgilityModMultiplier = 1;
  float _npcIntelligenceModMultiplier = 1;
  std::string _aiProfile;                                  // replaces the prototype's, unless empty
  std::array<std::string, 14> _aiAbilityProfileOverrides;  // by move type
  RuleList<MoveModel> _moveList;
  Stats _gearStatsCache{};
};

// A copy of a hero for a battle. Later changes to the hero do not affect it.
class CharacterInstance::CachedData {
 public:
  explicit CachedData(const CharacterInstance& character);

  const std::string& Id() const { return _id; }
  const std::string& ProtoId() const { return _protoId; }
  int32_t Rank() const { return _rank; }
  int32_t PrestigeCount() const { return _prestigeCount; }
  float PrestigeMultiplier() const { return _prestigeMultiplier; }
  const Json::OrderedMap<int32_t>& Gear() const { return _gear; }
  const std::vector<MoveUpgradeInfo>& MoveUpgrades() const { return _moveUpgrades; }
  int32_t GetPieceOfGearLevel(std::string_view gearProtoId) const;
  const std::string& GetAIProfileId() const { return _aiProfileId; }
  const std::string& SkinName() const { return _skinName; }
  const std::shared_ptr<const CharacterPrototype>& Prototype() const { return _proto; }
  const CharacterViewData::Entry& ViewEntry() const { return _viewEntry; }

  float GetBaseStat(HeroStat stat) const { return _baseStats[static_cast<size_t>(stat)]; }
  float GetGearStat(HeroStat stat) const { return _gearStats[static_cast<size_t>(stat)]; }
  // Applies an enemy's multipliers a second time. Battles do not use this; they add base and gear themselves.
  float GetStat(HeroStat stat) const;
  float HPMod() const { return _hpMod; }
  float SpeedBase() const { return _speedBase; }  // of the hero's rank, without its level

 private:
  std::string _id;
  std::string _protoId;
  std::shared_ptr<const CharacterPrototype> _proto;
  std::string _skinName;
  CharacterViewData::Entry _viewEntry;
  std::string _aiProfileId;
  int32_t _rank;
  int32_t _prestigeCount;
  float _prestigeMultiplier;
  std::vector<MoveUpgradeInfo> _moveUpgrades;
  Json::OrderedMap<int32_t> _gear;
  Stats _baseStats{};
  Stats _gearStats;
  float _hpMod = 0;
  float _speedBase = 0;
  float _strengthMultiplier, _agilityMultiplier, _staminaMultiplier;
};

// The part of another player's hero that a list shows.
class CharacterInstance::SimpleCharacterInstance {
 public:
  SimpleCharacterInstance(const DesignData& design, const Json::Value& record);

  const std::string& Id() const { return _id; }
  const std::string& ProtoId() const { return _protoId; }
  std::shared_ptr<const CharacterPrototype> GetPrototype() const;  // may be null
  std::string Name() const;                                        // a text id
  int32_t Rank() const { return _rank; }
  int32_t GetDisplayRank() const;
  int32_t PrestigeCount() const { return _design.isPrestigeActive() ? _prestigeCount : 0; }
  float PrestigeMultiplier() const;
  CharacterViewData::Entry ViewEntry() const;  // may be null

 private:
  DesignData _design;
  std::string _id;
  std::string _protoId;
  int32_t _rank;
  int32_t _prestigeCount;
};
