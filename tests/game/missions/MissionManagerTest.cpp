#include "game/missions/MissionManager.h"

#include "game/data/records/ProtoDBManager.h"
#include "tests/game/data/Fixtures.h"

namespace {

class MissionManagerTest : public WorldTest {
 protected:
  MissionManagerTest() {
    protoDB.Open(Json::Parser::Parse(R"({"Mission": {
        "daily": {"isEnabled": 1, "category": "Daily", "tier": 1},
        "story": {"isEnabled": 1, "category": "Story", "tier": 2},
        "off": {"isEnabled": 0},
        "proto_scripted_mission_gdpraccept_001": {"isEnabled": 1}}})"));
  }
  std::string Load(const char* held, const char* finished, bool needsConsent) {
    missions.Load(Json::Parser::Parse(held), Json::Parser::Parse(finished), needsConsent);
    return Held();
  }
  std::string Held() const {
    std::string ids;
    for (const auto& mission : missions.Missions()) ids += mission->ProtoID.substr(0, 5) + " ";
    return ids;
  }

  ProtoDBManager protoDB;
  MissionManager missions{protoDB};
};

TEST_F(MissionManagerTest, HoldsWhatTheDesignOffersThisPlayer) {
  const char* held = R"({"story": {"state": "Collectable"}, "off": {"state": "Collectable"}, "unknown": {},
      "daily": {"state": "Finished"}, "proto_scripted_mission_gdpraccept_001": {"state": "Collectable"}})";
  const char* finished = R"({"daily": 1, "off": 1, "unknown": 1})";
  EXPECT_EQ(Load(held, finished, false), "story daily ");
  EXPECT_EQ(Load(held, finished, true), "story daily proto ");
  EXPECT_EQ(missions.GetNotificationCount(""), 2);
  EXPECT_EQ(missions.GetNotificationCount("Story"), 1);
  EXPECT_EQ(missions.GetNotificationCount("Daily"), 0);
  missions.ClearGDPRMission();
  EXPECT_EQ(Load("null", "{}", true), "story daily ") << "nothing was said about missions";

  EXPECT_TRUE(missions.IsMissionCompleted("off"));
  EXPECT_FALSE(missions.IsMissionCompleted("unknown"));
  EXPECT_TRUE(missions.IsMissionTierCompleted(1));
  EXPECT_FALSE(missions.IsMissionTierCompleted(2));
  EXPECT_TRUE(missions.IsMissionTierCompleted(3));
}

TEST_F(MissionManagerTest, AlertsWaitUntilTheyAreTaken) {
  using enum MissionManager::MissionAlertStatus;
  missions.HandleAlertJson(Json::Parser::Parse(R"([{"missionProtoID": "a", "alertCode": "FailureWarning"},
      {"missionProtoID": "b", "alertCode": "Failed"}, {"missionProtoID": "c", "alertCode": 2}])"));
  missions.HandleAlertJson(Json::Parser::Parse(R"([{"missionProtoID": "d", "alertCode": "Activated"}])"));
  EXPECT_EQ(missions.GetAndClearAlerts(),
            (std::vector<MissionManager::MissionAlert>{{"a", FailureWarning}, {"d", Activated}}));
  EXPECT_TRUE(missions.GetAndClearAlerts().empty());
}

}  // namespace
