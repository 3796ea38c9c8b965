#pragma once

#include "game/cellar/DataLoader.h"
#include "game/cellar/Fields.h"
#include "game/data/config/ColorManager.h"
#include "game/data/records/Currency.h"

// What alliances cost, how many members they can have, and how long their texts may be.
class AllianceConfigManager : public Tracked {
 public:
  int32_t allianceCreationPrice = 10;
  std::string allianceCreationCurrency = "Tempus";
  AtLeast<1> allianceCreationMinimumLevelReq{15};
  AtLeast<1> allianceNameCharacterLimit{30};
  AtLeast<1> allianceNameCharacterMinimum{5};
  AtLeast<1> allianceDescriptionCharacterLimit{200};
  AtLeast<1> allianceNoticeCharacterLimit{200};
  AtLeast<1> allianceMaximumMembers{30};
  AtLeast<1> allianceLeaderJoinDisplayLength{20};
  AtLeast<1> allianceJoinRecommendations{3};
  std::string defaultEmblemImage;
  IntRGBColor defaultEmblemColor;

  void ReloadData(const DataLoader& load);
  void ParseFromJson(const Json::Value& root);
  Currency GetAllianceCurrency() const { return {allianceCreationCurrency, allianceCreationPrice}; }

  static void Describe(Type<AllianceConfigManager>& type);

 private:
  void ReadCreationCost(const Json::Value& cost);
};
