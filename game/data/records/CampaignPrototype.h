#pragma once

#include "game/data/records/Prototype.h"

class CurrencyPrototype;
class ProfileData;
class ScriptedBattleRewardsPrototype;

JSON_ENUM(CampaignType, Normal, LiveEvent, PvP, SurvivalMode);
JSON_ENUM(CampaignSubType, None, CharacterEvent, PvP, LegendaryEvent);
JSON_ENUM(CampaignAffinity, None, Mystical, Physical, Energy, Ascension);

// A chapter of a campaign: its two maps, and what it costs to play them again.
class CampaignMap {
 public:
  static constexpr int32_t NormalMode = 0;
  static constexpr int32_t HardMode = 1;

  TextId Name;
  TextId Description;
  TextId ConditionsDescription;
  AssetId Image;
  AssetId BigImage;
  AssetId InboxImage;
  AssetId MapImage;
  Lower<> MapSetID;  // or the id of a map, for a chapter without a hard one
  CampaignAffinity Affinity = CampaignAffinity::None;
  CampaignType Type = CampaignType::Normal;
  AtLeast<0> DailyMaximum;  // battles
  AtLeast<0> Cooldown;
  Id<CurrencyPrototype> RefreshCurrencyId;  // ends the cooldown early
  AtLeast<0> RefreshCurrencyValue;
  Id<CurrencyPrototype> ResetCountCurrencyId;  // resets the day's count
  AtLeast<0> ResetCountCurrencyValue;
  AtLeast<-1> MaximumResets;  // -1: no limit
  Id<ScriptedBattleRewardsPrototype> ScriptedBattleRewardsID;
  Id<CurrencyPrototype> CurrencyID;  // the chapter's own
  AtLeast<0> CurrencyValue;

  const std::string& NormalMapID() const { return _normalMapId; }
  const std::string& HardMapID() const { return _hardMapId; }  // "" if there is none
  std::string GetMapID(int32_t mode) const;
  int32_t GetModeForMapID(std::string_view mapId) const;  // -1 if the map does not belong to the chapter
  // The map that contains the battle; "" if neither does.
  std::string GetMapIDForBattle(const ProtoDBManager& protoDB, std::string_view battleId) const;

  static void Describe(::Type<CampaignMap>& type);

 private:
  friend class CampaignPrototype;
  std::string _normalMapId;
  std::string _hardMapId;
};

// A series of chapters to play: the story, a live event, the arena or the survival mode.
class CampaignPrototype : public Prototype {
 public:
  std::vector<CampaignMap> Maps;
  Lower<Id<CampaignPrototype>> RequiredCampaign;
  CampaignType Type = CampaignType::Normal;
  CampaignSubType SubType = CampaignSubType::None;
  SpriteId Icon;
  bool AllMapsUnlocked = false;
  int32_t Order = 0;
  bool Visible = false;

  // The first match, or null.
  const CampaignMap* GetCampaignMapForMapID(std::string_view mapId) const;
  const CampaignMap* GetCampaignMapForMapSetID(std::string_view mapSetId) const;

  // Whether the player has unlocked the room for events of this kind (events/EventUtils.cpp).
  static bool IsCampaignEventRoomUnlocked(const ProfileData& player, CampaignSubType subType);

  static void Describe(::Type<CampaignPrototype>& type);

 private:
  void OnSetup(const Json::Value& data, const ProtoDBManager& protoDB) override;
};
