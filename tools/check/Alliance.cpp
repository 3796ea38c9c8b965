#include "game/data/records/Reward.h"
#include "tools/check/DataSource.h"

namespace {

const std::vector<ValidateElement> goal{ValidateLocStringElement("description"),
                                        ValidateRecord<std::vector<Reward>>("rewards")};

const DataSource sources[] = {
    {"AllianceGoal", "server/AllianceMissions.json", "IndividualGoals=>", goal},
    {"AllianceGoal", "server/AllianceMissions.json", "CollectiveGoals=>", goal},
    {"AllianceMission",
     "server/AllianceMissions.json",
     "Missions=>",
     {ValidateLocStringElement("Name"), ValidateLocStringElement("Description"),
      ValidateDataSourceReference("Character", "RequiredCharacters")}},
    {"AllianceRanking",
     "server/AllianceMissions.json",
     "RankingRewards=>",
     {ValidateLocStringElement("Title"), ValidateRecord<std::vector<Reward>>("Rewards")}},
    {"AllianceContributors",
     "server/AllianceMissions.json",
     "ContributorRewards=>",
     {ValidateRecord<std::vector<Reward>>("")}},
    {"AllianceRival",
     "server/AllianceRivals.json",
     "Alliances/*",
     {"Name", ValidateDataSourceReference("alliance emblem", "Emblem"),
      ValidateDataSourceReference("rival", "Members")}},
};

const NameList emblems("alliance emblem", [](const ContentReading& content) {
  NameList::List names;
  for (const Json::Value name : content.Table("AllianceEmblemNames").Elements()) names.push_back(name.Text());
  return names;
});
const NameList rivals("rival", [](const ContentReading& content) {
  return content.File("server/AllianceRivals.json")["People"].MemberNames();
});

}  // namespace
