#pragma once

#include "game/cellar/DataLoader.h"
#include "json/Value.h"

// Lists of ids, and references between records. They were prepared when the content was packed, because the
// game itself never lists all records.
class CharacterAttributeIndex : public Tracked {
 public:
  void Setup(const DataLoader& load);
  void SetupFromAssetBytes(std::shared_ptr<const std::string> bytes);  // a damaged file changes nothing
  void Teardown() { _cache = Json::Value(); }
  bool IsLoaded() const { return _isLoaded; }

  std::vector<std::string> GetOwnableCharacterProtoIDs() const { return List("OwnableCharacters"); }
  std::vector<std::string> GetAllCharacterProtoIDs() const { return List("AllCharacters"); }
  std::vector<std::string> GetAllCampaignIDs() const { return List("CampaignIDs"); }
  std::vector<std::string> GetAllMapIDs() const { return List("MapIDs"); }
  std::vector<std::string> GetAllScheduleIDs() const { return List("ScheduleIDs"); }

  // "" if there is none. A currency without an entry is an exception: its name is also its id.
  std::string GetCharacterProtoIDByShardID(std::string_view shardID) const;
  std::string GetCurrencyProtoIDByType(std::string_view type) const;

  // --- used only by tests so far
  std::vector<std::string> GetAllSynergies() const { return List("AllSynergies"); }
  std::vector<std::string> GetAllXPItemIDs() const { return List("XPItemIDs"); }
  std::string GetPotentialRewardIDFromScriptedBattleID(std::string_view scriptedBattleID) const;
  std::string GetAbilityToChoreographyId(std::string_view abilityID) const;
  Json::Value GetConditionalListIfPresent(std::string_view abilityProtoID) const;
  Json::Value GetUpgradeCategoryProtoIDs() const { return _cache["UpgradeCategoryProtoIDs"]; }

 private:
  void OnFileLoaded(const DataFile& file);
  std::vector<std::string> List(const char* section) const;

  Json::Value _cache;
  bool _isLoaded = false;
};
