#pragma once

#include "game/cellar/DataLoader.h"
#include "game/data/config/ColorManager.h"
#include "game/data/records/Currency.h"

// What alliances cost, how large they grow, and how long their texts may be.
class AllianceConfigManager : public Tracked {
 public:
  int32_t allianceCreationPrice = 10;
  std::string allianceCreationCurrency = "Tempus";
  int32_t allianceCreationMinimumLevelReq = 15;
  int32_t allianceNameCharacterLimit = 30;
  int32_t allianceNameCharacterMinimum = 5;
  int32_t allianceDescriptionCharacterLimit = 200;
  int32_t allianceNoticeCharacterLimit = 200;
  int32_t allianceMaximumMembers = 30;
  int32_t allianceLeaderJoinDisplayLength = 20;
  int32_t allianceJoinRecommendations = 3;
  std::string defaultEmblemImage;
  IntRGBColor defaultEmblemColor;

  void ReloadData(const DataLoader& load);
  void ParseFromJson(const Json::Value& root);
  Currency GetAllianceCurrency() const { return {allianceCreationCurrency, allianceCreationPrice}; }

  static void Describe(Type<AllianceConfigManager>& type);

 private:
  void ReadCreationCost(const Json::Value& cost);
};
