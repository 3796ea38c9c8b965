#include "game/data/config/AllianceConfigManager.h"

#include "game/cellar/Fields.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/data/config/ConfigFile.h"

void AllianceConfigManager::Describe(Type<AllianceConfigManager>& type) {
  JSON_FIELDS(AllianceConfigManager, allianceCreationMinimumLevelReq, allianceNameCharacterLimit,
              allianceNameCharacterMinimum, allianceDescriptionCharacterLimit, allianceNoticeCharacterLimit,
              allianceMaximumMembers, allianceLeaderJoinDisplayLength, allianceJoinRecommendations);
}

void AllianceConfigManager::ReloadData(const DataLoader& load) {
  LoadConfigFile(load, Files::allianceConfigFile, {this, &AllianceConfigManager::ParseFromJson},
                 ConfigNeed::Optional);
}

void AllianceConfigManager::ParseFromJson(const Json::Value& root) {
  ReadPresent(*this, root);
  if (!root["allianceCreationCost"].IsEmpty()) ReadCreationCost(root["allianceCreationCost"]);
  const Json::Value emblem = root["allianceEmblem"];
  if (!emblem["defaultImage"].IsEmpty()) defaultEmblemImage = emblem["defaultImage"].Text();
  if (!emblem["defaultColor"].IsEmpty()) defaultEmblemColor = ReadData<IntRGBColor>(emblem["defaultColor"]);
}

// If the cost names several currencies, the one that comes last in the game's list counts.
void AllianceConfigManager::ReadCreationCost(const Json::Value& cost) {
  const std::vector<std::string>& all = Currency::AllCurrencies();
  const auto named =
      std::find_if(all.rbegin(), all.rend(), [&cost](const std::string& name) { return cost.Has(name); });
  if (named == all.rend()) return LoggingManager::LogError("Alliance creation currency name is invalid!!");
  allianceCreationCurrency = *named;
  allianceCreationPrice = cost[*named].AsInt();
}
