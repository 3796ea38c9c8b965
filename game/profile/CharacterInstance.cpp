#include "game/profile/CharacterInstance.h"

#include "engine/objects/Object.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/MoveData.h"
#include "game/combat/sim/AIAbilityPrototype.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/CombatantPrototype.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ShardPrototype.h"
#include "game/data/records/XPItemPrototype.h"
#include "game/data/tables/ProgressionDataManager.h"

namespace {

constexpr auto moveTypes = std::to_array<std::string_view>(
    {"AIBasicAbilityOverride", "AIHeavyAbilityOverride", "AISuperAbilityOverride"});

// The level for this move type takes precedence over the level for all types, unless it is 0.
int32_t GetNpcUpgradeLevel(const Json::Value& record, AbilityMoveType moveType, std::string_view track) {
  for (const std::string_view type : {Json::NameOf(moveType), std::string_view("All")}) {
    std::string key(type);
    key.append(track).append("Level");
    if (const int32_t level = record[key].AsInt()) return level;
  }
  return 0;
}

int32_t DisplayRank(const DesignData& design, int32_t rank) {
  const int32_t heroic = design.config.maximumHeroicRank;
  return rank > heroic ? rank - heroic : rank;
}

float MultiplierOfPrestige(const DesignData& design, int32_t count) {
  if (count <= 0) return 1;
  return 1 + design.progression.PrestigeConfigData().PrestigeMultiplier() * static_cast<float>(count);
}

}  // namespace

void CharacterInstance::MoveUpgradeInfo::Describe(Type<MoveUpgradeInfo>& type) {
  JSON_FIELDS(MoveUpgradeInfo, MoveId, CommonLevel, AscensionLevel);
}

void CharacterInstance::Describe(Type<CharacterInstance>& type) {
  type.Field("ID", &CharacterInstance::_id);
  type.Field("ProtoID", &CharacterInstance::_protoId);
  type.Field("PrestigeCount", &CharacterInstance::_prestigeCount);
  type.Field("Rank", &CharacterInstance::_rank);
  type.Field("XP", &CharacterInstance::_xp);
  type.Field("Level", &CharacterInstance::_level);
  type.Field("Gear", &CharacterInstance::_gear);
  type.Field("GearLevel", &CharacterInstance::_gearLevel);
  type.Field("AscendedTalentPoints", &CharacterInstance::_ascendedTalentPoints);
  type.Field("SkinName", &CharacterInstance::_skinName);
  type.Field("LastUpdated", &CharacterInstance::_lastUpdated);
  type.Field("LastBattle", &CharacterInstance::_lastBattle);
  type.Field("MoveUpgrades", &CharacterInstance::_moveUpgrades);
  type.Field("StaminaMod", &CharacterInstance::_npcStaminaModMultiplier);
  type.Field("StrengthMod", &CharacterInstance::_npcStrengthModMultiplier);
  type.Field("AgilityMod", &CharacterInstance::_npcAgilityModMultiplier);
  type.Field("IntelligenceMod", &CharacterInstance::_npcIntelligenceModMultiplier);
  type.Field("AIProfileOverride", &CharacterInstance::_aiProfile);
}

CharacterInstance::CharacterInstance(const DesignData& design, const Json::Value& record) : _design(design) {
  DataReading reading;
  Json::TypeInfo::Of<CharacterInstance>().Read(this, record, reading);
  if (!record["StaminaMod"].IsNumber()) _npcStaminaModMultiplier = 1;
  if (!record["StrengthMod"].IsNumber()) _npcStrengthModMultiplier = 1;
  if (!record["AgilityMod"].IsNumber()) _npcAgilityModMultiplier = 1;
  if (!record["IntelligenceMod"].IsNumber()) _npcIntelligenceModMultiplier = 1;
  for (const Json::Value& ability : record["TrainedAbilities"].Elements()) {
    _trainedAbilities.push_back(ability.Text());
  }
  for (size_t i = 0; i < moveTypes.size(); ++i) _aiAbilityProfileOverrides[i] = record[moveTypes[i]].Text();

  _proto = _design.protoDB.GetPrototype<CharacterPrototype>(_protoId);
  if (_proto) _moveList = _design.progression.MoveData().GetMoveDataFromSynergyList(_proto->Synergies);
  if (!StatsRow(_rank)) {
    LoggingManager::LogError("Data Error: no hero stats for protoID: " + _protoId +
                             " rank: " + std::to_string(_rank));
  }
  CacheGearStats();
  ProcessNpcMoveUpgrades(record);
}

Json::Builder CharacterInstance::Save() const {
  const Json::Builder record = Json::TypeInfo::Of<CharacterInstance>().Write(this);
  if (_gear.empty()) record.Set("Gear", Json::Value());
  if (_moveUpgrades.empty()) record.Remove("MoveUpgrades");
  return record;
}

// If the record itself has an entry for a move, that one comes first in the list, and so it wins.
void CharacterInstance::ProcessNpcMoveUpgrades(const Json::Value& record) {
  for (const auto& move : _moveList) {
    const int32_t common = GetNpcUpgradeLevel(record, move->AbilityType, "Common");
    const int32_t ascension = GetNpcUpgradeLevel(record, move->AbilityType, "Legendary");
    if (common != 0 || ascension != 0) _moveUpgrades.push_back({{move->Id}, common, ascension});
  }
}

std::shared_ptr<const CombatantPrototype> CharacterInstance::GetCombatantPrototype() const {
  return _proto ? _design.protoDB.GetPrototype<CombatantPrototype>(_proto->combatantProtoID) : nullptr;
}

std::shared_ptr<const ShardPrototype> CharacterInstance::GetShardPrototype() const {
  const auto row = StatsRow(_rank);
  return row ? _design.protoDB.GetPrototype<ShardPrototype>(row->RankUpItem) : nullptr;
}

std::string CharacterInstance::GetName() const {
  return _proto ? std::string(_proto->name) : "";
}

BattleWords::DamageType CharacterInstance::GetDamageType() const {
  return _proto ? _proto->damageType : BattleWords::DamageType::Unset;
}

BattleWords::CombatantType CharacterInstance::GetCombatClass() const {
  return _proto ? _proto->characterClass : BattleWords::CombatantType::Unset;
}

std::vector<std::string> CharacterInstance::Gear() const {
  std::vector<std::string> pieces;
  for (const auto& [piece, level] : _gear) pieces.push_back(piece);
  return pieces;
}

int32_t CharacterInstance::GetPieceOfGearLevel(std::string_view gearProtoId) const {
  return _gear.contains(gearProtoId) ? _gear.at(gearProtoId) : 0;
}

RuleList<MoveModel> CharacterInstance::GetLeaderMoves() const {
  RuleList<MoveModel> moves;
  std::ranges::copy_if(_moveList, std::back_inserter(moves), &MoveModel::IsLeaderMove);
  return moves;
}

// --- progress

int32_t CharacterInstance::GetDisplayRank() const {
  return DisplayRank(_design, _rank);
}
bool CharacterInstance::IsReadyToAscend() const {
  return _rank == _design.config.maximumHeroicRank;
}
bool CharacterInstance::IsAscended() const {
  return _rank > _design.config.maximumHeroicRank;
}

int32_t CharacterInstance::GetMaxRank() const {
  const HeroStatsData& table = _design.progression.HeroStatsData();
  return table.HasDataForHeroProtoID(_protoId) ? table.GetMaxRank(_protoId) : 0;
}

int32_t CharacterInstance::GetMaxLevel(int32_t playersMaxHeroLevel) const {
  const auto row = StatsRow(_rank);
  return std::min(row ? row->MaxLevel : 0, playersMaxHeroLevel);
}

int64_t CharacterInstance::GetXPToPassLevel(int32_t level) const {
  const auto row = _design.progression.HeroLevelCostData().GetHeroLevelData(level);
  return row ? row->HeroXPtoLevel.number : 0;
}

float CharacterInstance::GetXPPercent(int64_t bonusXP) const {
  const int64_t needed = GetNextLevelXP();
  return needed == 0 ? 0 : Clamp01(static_cast<float>(_xp + bonusXP) / static_cast<float>(needed));
}

void CharacterInstance::AddXP(int64_t xp, int32_t playersMaxHeroLevel) {
  _xp += std::max<int64_t>(xp, 0);
  const int32_t maxLevel = GetMaxLevel(playersMaxHeroLevel);
  int64_t needed = GetNextLevelXP();
  while (needed != 0 && _xp >= needed && _level < maxLevel) {
    _xp -= needed;
    ++_level;
    needed = GetNextLevelXP();
  }
  if (_level == maxLevel && _xp > needed) _xp = 0;
}

int64_t CharacterInstance::GetXPFromItem(const XPItemPrototype& item) const {
  int64_t xp = item.XPValue;
  if (_proto && item.DamageType == _proto->damageType) {
    xp += RoundToInt(static_cast<float>(item.XPValue) * item.DamageTypeBonus);
  }
  return xp;
}

void CharacterInstance::AddXPFromXPItem(const XPItemPrototype& item, int32_t playersMaxHeroLevel) {
  AddXP(GetXPFromItem(item), playersMaxHeroLevel);
}

bool CharacterInstance::RankUp() {
  if (IsMaxRank()) return false;
  ++_rank;
  if (const auto row = StatsRow(_rank)) _level = std::max<int32_t>(_level, row->MinLevel);
  return true;
}

void CharacterInstance::TrainAbility(const std::string& abilityId) {
  if (!abilityId.empty()) _trainedAbilities.push_back(abilityId);
}

// --- prestige and looks

int32_t CharacterInstance::PrestigeCount() const {
  return _design.isPrestigeActive() ? _prestigeCount : 0;
}

float CharacterInstance::PrestigeMultiplier() const {
  return MultiplierOfPrestige(_design, PrestigeCount());
}

void CharacterInstance::SetNextSkin() {
  if (!_design.isPrestigeActive()) return;
  const auto skins = _design.progression.CharacterViewData().GetSkins(_protoId);
  if (skins.empty()) return;
  auto next = skins.upper_bound(_skinName);
  if (!skins.contains(_skinName) || next == skins.end()) next = skins.begin();
  _skinName = next->first;
}

CharacterViewData::Entry CharacterInstance::ViewEntry() const {
  const CharacterViewData& looks = _design.progression.CharacterViewData();
  if (!_skinName.empty() && _design.isPrestigeActive()) {
    if (CharacterViewData::Entry skin = looks.GetViewDataUsingSkin(_protoId, _skinName)) return skin;
  }
  return looks.GetViewData(_protoId, _rank);
}

std::string CharacterInstance::GetPortrait() const {
  const CharacterViewData::Entry look = ViewEntry();
  return look ? std::string(look->Portrait) : "";
}

std::string CharacterInstance::GetModelPrefabAsset() const {
  const CharacterViewData::Entry look = ViewEntry();
  return look ? std::string(look->ModelPrefabAsset) : "";
}

// --- stats

std::shared_ptr<const HeroStatsEntry> CharacterInstance::StatsRow(int32_t rank) const {
  const HeroStatsData& table = _design.progression.HeroStatsData();
  if (rank < 0 || !table.HasDataForHeroProtoID(_protoId)) return nullptr;
  return rank < std::ssize(*table.GetHeroStatsRankData(_protoId)) ? table.GetHeroStats(_protoId, rank)
                                                                  : nullptr;
}

float CharacterInstance::EnemyMultiplier(HeroStat stat) const {
  switch (stat) {
    case HeroStat::Strength:
      return _npcStrengthModMultiplier;
    case HeroStat::Agility:
      return _npcAgilityModMultiplier;
    case HeroStat::Stamina:
    case HeroStat::HP:
      return _npcStaminaModMultiplier;
    case HeroStat::Intelligence:
      return _npcIntelligenceModMultiplier;
    default:
      return 1;
  }
}

float CharacterInstance::GetBaseStat(HeroStat stat, int32_t rank, int32_t level,
                                     float prestigeMultiplier) const {
  if (stat == HeroStat::HP && _design.config.enableHPFix) return GetBaseHP(rank, level, prestigeMultiplier);
  const auto row = StatsRow(rank);
  return row ? row->GetBaseStat(stat, level, prestigeMultiplier) * EnemyMultiplier(stat) : 0;
}

float CharacterInstance::HPMod() const {
  const auto row = StatsRow(_rank);
  return row ? row->HpMod.number : 0;
}

float CharacterInstance::GetBaseHP(int32_t rank, int32_t level, float prestigeMultiplier) const {
  const auto row = StatsRow(rank);
  const float stamina = row ? row->GetBaseStat(HeroStat::Stamina, level, prestigeMultiplier) : 0;
  return (stamina + GetGearStat(HeroStat::Stamina)) * HPMod();
}

int32_t CharacterInstance::GetMaxHP(int32_t rank, int32_t level) const {
  return TruncateToInt(GetBaseStat(HeroStat::HP, rank, level, 1) + GetGearStat(HeroStat::HP));
}

int32_t CharacterInstance::GetPower(int32_t rank, int32_t level, float prestigeMultiplier) const {
  const auto stat = [&](HeroStat asked) { return GetStat(asked, rank, level, prestigeMultiplier); };
  return CombatUtils::GetPowerFromStatsV2(_design.protoDB,
                                          {.strength = stat(HeroStat::Strength),
                                           .agility = stat(HeroStat::Agility),
                                           .stamina = stat(HeroStat::Stamina),
                                           .intelligence = stat(HeroStat::Intelligence),
                                           .criticalDamage = stat(HeroStat::CriticalDamage),
                                           .criticalChance = stat(HeroStat::CriticalChance),
                                           .affinityPower = stat(HeroStat::AffinityPower),
                                           .affinityDefense = stat(HeroStat::AffinityDefense),
                                           .speed = stat(HeroStat::Speed)});
}

void CharacterInstance::CacheGearStats() {
  _gearStatsCache = {};
  for (const auto& [gearProtoId, level] : _gear) {
    if (gearProtoId.empty()) {
      LoggingManager::LogError("Data Error: gear protoId is null or empty");
      continue;
    }
    if (level < 1) continue;
    const auto gear = _design.protoDB.GetPrototype<GearPrototype>(gearProtoId);
    if (!gear) {
      LoggingManager::LogError("Data Error: no gear prototype for gear protoID: " + gearProtoId);
      continue;
    }
    if (level > std::ssize(gear->RankData)) {
      LoggingManager::LogError("Data Error: no gear rank data for gearProtoId: " + gearProtoId +
                               " level: " + std::to_string(level));
      continue;
    }
    for (const auto& [stat, value] : gear->GetGearRankData(level).Stats)
      _gearStatsCache.at(static_cast<size_t>(stat)) += value;
  }
}

std::shared_ptr<const CharacterInstance::CachedData> CharacterInstance::GenerateCachedData() const {
  return std::make_shared<CachedData>(*this);
}

// --- what the server may tune in an enemy

const std::string& CharacterInstance::GetAIProfile() const {
  return _aiProfile.empty() && _proto ? _proto->AIProfileID : _aiProfile;
}

std::shared_ptr<const AIAbilityPrototype> CharacterInstance::GetAIAbilityPrototypeForMove(
    const MoveModel& move) const {
  return move.IsStandardMoveType() ? AIAbilityOf(move) : nullptr;
}

std::shared_ptr<const AIAbilityPrototype> CharacterInstance::GetAIAbilityPrototypeForMoveType(
    AbilityMoveType type) const {
  const auto last = std::find_if(_moveList.rbegin(), _moveList.rend(),
                                 [type](const auto& move) { return move->AbilityType == type; });
  return last == _moveList.rend() ? nullptr : AIAbilityOf(**last);
}

std::shared_ptr<const AIAbilityPrototype> CharacterInstance::AIAbilityOf(const MoveModel& move) const {
  const auto type = static_cast<size_t>(move.AbilityType);
  const bool isOverridden =
      type < _aiAbilityProfileOverrides.size() && !_aiAbilityProfileOverrides[type].empty();
  return _design.protoDB.GetPrototype<AIAbilityPrototype>(isOverridden ? _aiAbilityProfileOverrides[type]
                                                                       : move.AIAbilityId);
}

// --- the copy for a battle

CharacterInstance::CachedData::CachedData(const CharacterInstance& character)
    : _id(character._id),
      _protoId(character._protoId),
      _proto(character._proto),
      _skinName(character._skinName),
      _viewEntry(character.ViewEntry()),
      _aiProfileId(character.GetAIProfile()),
      _rank(character._rank),
      _prestigeCount(character.PrestigeCount()),
      _prestigeMultiplier(character.PrestigeMultiplier()),
      _moveUpgrades(character._moveUpgrades),
      _gear(character._gear),
      _gearStats(character._gearStatsCache),
      _hpMod(character.HPMod()),
      _strengthMultiplier(character._npcStrengthModMultiplier),
      _agilityMultiplier(character._npcAgilityModMultiplier),
      _staminaMultiplier(character._npcStaminaModMultiplier) {
  if (const auto row = character.StatsRow(_rank)) _speedBase = row->SpeedBase;
  for (const HeroStat stat :
       {HeroStat::Strength, HeroStat::AtkMod, HeroStat::SpcMod, HeroStat::Agility, HeroStat::DRMod,
        HeroStat::Stamina, HeroStat::Intelligence, HeroStat::HP, HeroStat::HealMod, HeroStat::HitChanceMod,
        HeroStat::Resistance, HeroStat::CriticalChance, HeroStat::CriticalDamage, HeroStat::Evasion,
        HeroStat::Speed, HeroStat::AffinityPower, HeroStat::AffinityDefense, HeroStat::ShieldHP}) {
    _baseStats[static_cast<size_t>(stat)] = character.GetBaseStat(stat);
  }
  // With the health fix, battles multiply a hero's health, but the hero's page does not.
  if (character._design.config.enableHPFix)
    _baseStats[static_cast<size_t>(HeroStat::HP)] *= _staminaMultiplier;
}

int32_t CharacterInstance::CachedData::GetPieceOfGearLevel(std::string_view gearProtoId) const {
  return _gear.contains(gearProtoId) ? _gear.at(gearProtoId) : 0;
}

float CharacterInstance::CachedData::GetStat(HeroStat stat) const {
  const float value = GetBaseStat(stat) + GetGearStat(stat);
  switch (stat) {
    case HeroStat::Strength:
      return value * _strengthMultiplier;
    case HeroStat::Agility:
      return value * _agilityMultiplier;
    case HeroStat::Stamina:
      return value * _staminaMultiplier;
    default:
      return value;
  }
}

// --- the entry of a list

CharacterInstance::SimpleCharacterInstance::SimpleCharacterInstance(const DesignData& design,
                                                                    const Json::Value& record)
    : _design(design),
      _id(record["ID"].Text()),
      _protoId(record["ProtoID"].Text()),
      _rank(record["Rank"].AsInt()),
      _prestigeCount(record["PrestigeCount"].AsInt()) {}

std::shared_ptr<const CharacterPrototype> CharacterInstance::SimpleCharacterInstance::GetPrototype() const {
  return _design.protoDB.GetPrototype<CharacterPrototype>(_protoId);
}

std::string CharacterInstance::SimpleCharacterInstance::Name() const {
  const auto proto = GetPrototype();
  return proto ? std::string(proto->name) : "";
}

int32_t CharacterInstance::SimpleCharacterInstance::GetDisplayRank() const {
  return DisplayRank(_design, _rank);
}

float CharacterInstance::SimpleCharacterInstance::PrestigeMultiplier() const {
  return MultiplierOfPrestige(_design, PrestigeCount());
}

CharacterViewData::Entry CharacterInstance::SimpleCharacterInstance::ViewEntry() const {
  return _design.progression.CharacterViewData().GetViewData(_protoId, _rank);
}
