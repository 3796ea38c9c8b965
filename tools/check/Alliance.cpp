#include "game/data/config/AllianceConfigManager.h"
#include "tools/check/DataSource.h"

namespace {

const std::vector<ValidateElement> goal{ValidateLocStringElement("description"),
                                        ValidateNumber("target", {1}), ValidateRewards("rewards")};

const DataSource sources[] = {
    {"AllianceMissions",
     "server/AllianceMissions.json",
     "",
     {ValidateNumber("Hours", {1}), ValidateNumber("MissionsInARanking", {1})}},
    {"AllianceGoal", "server/AllianceMissions.json", "IndividualGoals=>", goal},
    {"AllianceGoal", "server/AllianceMissions.json", "CollectiveGoals=>", goal},
    {"AllianceMission",
     "server/AllianceMissions.json",
     "Missions=>",
     {"ID", ValidateLocStringElement("Name"), ValidateLocStringElement("Description"),
      ValidateStringArrayElement({"None", "PvE", "PvP"}, "BattleConditionType"),
      ValidateNumber("Points", {1}), ValidateNumber("CharactersPoints=>", {0}),
      ValidateDataSourceReference("Character", "RequiredCharacters")}},
    {"AllianceRanking",
     "server/AllianceMissions.json",
     "RankingRewards=>",
     {ValidateNumber("UpTo", {1}), ValidateLocStringElement("Title"), ValidateRewards("Rewards")}},
    {"AllianceContributors", "server/AllianceMissions.json", "ContributorRewards=>", {ValidateRewards("")}},
    {"AllianceRival",
     "server/AllianceRivals.json",
     "Alliances/*",
     {"Name", "Description", "Notice", ValidateNumber("MinimumLevel", {1}),
      ValidateDataSourceReference("alliance emblem", "Emblem"),
      ValidateDataSourceReference("rival", "Members")}},
    {"AllianceRivals",
     "server/AllianceRivals.json",
     "",
     {"ForbiddenWords", ValidateDataSourceReference("rival", "Wanderers"),
      ValidateNumber("WanderersComeAfterHours=>", {0})}},
    {"Rival",
     "server/AllianceRivals.json",
     "People/*",
     {"Name", ValidateNumber("Level", {1}), ValidateNumber("Zeal", {0})}},
    {"AllianceEmblem", "AllianceEmblemNames", "=>", {ValidateAssetManifestElement("")}},
};

const Check founding([](ContentReading& content) {
  const Json::Value config = content.Open("AllianceConfig");
  content.In(config, "allianceCreationCost", [&](const Json::Value& cost) {
    content.Costs(cost);
    content.Expect(cost.Size() <= 1, "the game can show only one currency");
  });
  AllianceConfigManager alliances;
  alliances.ParseFromJson(config);
  content.Names("alliance emblem", alliances.defaultEmblemImage);
  content.Names("player level", std::to_string(alliances.allianceCreationMinimumLevelReq));
  content.Expect(alliances.allianceNameCharacterMinimum <= alliances.allianceNameCharacterLimit,
                 "no name has the right length");
});

const NameList emblems("alliance emblem", [](const ContentReading& content) {
  NameList::List names;
  for (const Json::Value name : content.Table("AllianceEmblemNames").Elements()) names.push_back(name.Text());
  return names;
});
const NameList rivals("rival", [](const ContentReading& content) {
  return content.File("server/AllianceRivals.json")["People"].MemberNames();
});

}  // namespace
