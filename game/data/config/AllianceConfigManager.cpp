#include "game/data/config/AllianceConfigManager.h"

#include "game/common/Files.h"
#include "game/data/config/ConfigFile.h"
#include "game/data/records/Fields.h"

void AllianceConfigManager::Describe(Type<AllianceConfigManager>& type) {
  JSON_FIELDS(AllianceConfigManager, allianceCreationMinimumLevelReq, allianceNameCharacterLimit,
              allianceNameCharacterMinimum, allianceDescriptionCharacterLimit, allianceNoticeCharacterLimit,
              allianceMaximumMembers, allianceLeaderJoinDisplayLength, allianceJoinRecommendations);
}

void AllianceConfigManager::ReloadData(const DataLoader& load) {
  LoadConfigFile(load, Files::allianceConfigFile, {this, &AllianceConfigManager::ParseFromJson});
}

void AllianceConfigManager::ParseFromJson(const Json::Value& root) {
  ReadPresent(*this, root);
  // later: refuses what is the name of no currency
  for (const auto [currency, price] : root["allianceCreationCost"].Members()) {
    allianceCreationCurrency = currency;
    allianceCreationPrice = price.AsInt();
  }
  const Json::Value emblem = root["allianceEmblem"];
  if (!emblem["defaultImage"].IsEmpty()) defaultEmblemImage = emblem["defaultImage"].Text();
  if (!emblem["defaultColor"].IsEmpty()) defaultEmblemColor = ReadData<IntRGBColor>(emblem["defaultColor"]);
}
