// Missions of the real server: which it offers, how it counts them, and what it pays.
#include <numeric>

#include "game/missions/MissionManager.h"
#include "game/profile/ProfileRecord.h"
#include "tests/game/profile/Fixtures.h"

namespace {

constexpr const char* changes = R"({"data/ProtoDB": {
  "LootTable": {"purse": {"RollCount": 1, "itemsAndWeights": [{"item": "proto_currency_pvp", "weight": 1, "amount": 5}]}},
  "Mission": {
    "t_daily": {"isEnabled": 1, "category": "Daily", "tier": -2, "duration": 24, "rewardsLootTableProtoID": "purse",
                "playerXPReward": 3, "goals": [{"count": 2, "eventID": "BattleWon"}]},
    "t_first": {"isEnabled": 1, "duration": -1, "goals": [{"count": 3, "eventID": "HeroOwned"}]},
    "t_second": {"isEnabled": 1, "duration": -1, "previousMission": "t_first", "goals": [
        {"count": 1, "eventID": "BattleWon", "condition1": "BattleID", "condition1Value": "battle_1_1"},
        {"count": 1, "eventID": "BattleWon", "condition1": "BattleID", "condition1Value": "battle_1_2"}]},
    "t_hurry": {"isEnabled": 1, "duration": 1, "cooldown": 2, "completedBattleID": "battle_1_1",
                "goals": [{"count": 1, "eventID": "HeroRankUp"}]},
    "u_easy": {"isEnabled": 1, "category": "Daily", "tier": -2, "duration": 24, "goals": [
        {"count": 1, "eventID": "BattleWon", "condition1": "Stars", "condition1Value": "3", "condition2": "Mode",
         "condition2Value": "Normal", "condition3": "CampaignType", "condition3Value": "Normal"}]},
    "u_hard": {"isEnabled": 1, "category": "Daily", "tier": -1, "duration": 24, "goals": [{"count": 1, "eventID": "BattleWon"}]},
    "t_off": {"isEnabled": 0}, "t_grand": {"isEnabled": 1, "minPlayerLevel": 50},
    "t_past": {"isEnabled": 1, "endDate": 1000}, "t_alone": {"isEnabled": 1, "ownedHeroProtoID": "burr"}}}})";

class MissionsTest : public PlayerTest {
 protected:
  MissionsTest() : PlayerTest("new", changes) {}

  // In alphabetical order: "daily 1/2, first done, "
  std::string Missions() {
    std::set<std::string> lines;
    for (const auto& mission : missions.Missions()) {
      if (!mission->ProtoID.starts_with("t_")) continue;
      const auto [current, total] = mission->GetTotalGoalProgress(app.GetProtoDB());
      const bool isDone = mission->State == MissionInstance::MissionState::Collectable;
      lines.insert(mission->ProtoID.substr(2) + " " +
                   (isDone ? "done" : std::to_string(current) + "/" + std::to_string(total)) + ", ");
    }
    return std::accumulate(lines.begin(), lines.end(), std::string());
  }
  std::string Alerts() {
    std::string all;
    for (const auto& [id, code] : missions.GetAndClearAlerts()) {
      if (id.starts_with("t_")) all += id.substr(2) + " " + std::string(Json::NameOf(code)) + ", ";
    }
    return all;
  }
  Json::Value Collect(const std::string& id) {
    EXPECT_TRUE(profile.PerformCollectMission(id, Answer(), Answer()));
    return Answered();
  }

  MissionManager& missions = profile.MissionManager();
};

TEST_F(MissionsTest, OneLeadsToTheNext) {
  EXPECT_EQ(Missions(), "daily 0/2, first done, ");
  EXPECT_EQ(Alerts(), "daily Activated, first Activated, first Collectable, ");
  EXPECT_FALSE(profile.PerformCollectMission("t_daily"));
  EXPECT_FALSE(profile.PerformCollectMission("t_unknown"));

  Win("battle_1_1");
  Collect("t_first");
  EXPECT_EQ(Missions(), "daily 1/2, hurry 0/1, second 1/2, ") << "what was won before counts for the story";
  EXPECT_EQ(ProfileRecord(profile).StateOfMission("t_first"), MissionState::Finished);
  Win("battle_1_1");
  EXPECT_EQ(Missions(), "daily done, hurry 0/1, second 1/2, ");
  Win("battle_1_2");
  EXPECT_EQ(Alerts(), "hurry Activated, second Activated, daily Collectable, second Collectable, ");

  EXPECT_EQ(
      Json::Writer::Write(Collect("t_daily"), false),
      R"([{"ID":"","Type":"XP","Amount":3,"Rank":0},{"ID":"proto_currency_pvp","Type":"Currency","Amount":5,"Rank":0}])");
  EXPECT_TRUE(Ask("MissionController/CollectMission", R"("id": "t_daily")").Has("error"));
  EXPECT_EQ(Held("PvP"), 5);
  EXPECT_TRUE(missions.IsMissionCompleted("t_daily"));

  Later(day);
  EXPECT_FALSE(missions.IsMissionCompleted("t_daily"));
  EXPECT_EQ(Missions(), "daily 0/2, second done, ");
}

TEST_F(MissionsTest, TimeEndsThemButNotWhatWasEarned) {
  Win("battle_1_1");
  EXPECT_EQ(missions.GetMissionByProtoID("t_daily")->GetSecondsRemaining(app.GetProtoDB()),
            noon + day / 2 - ServerTime::Now);
  const struct {
    int64_t hours;
    const char* missions;
  } visits[] = {{2, "daily 1/2, first done, "},
                {1, "daily 1/2, first done, "},
                {2, "daily 1/2, first done, hurry 0/1, "},
                {8, "daily 0/2, first done, "}};
  for (const auto& visit : visits) {
    Later(visit.hours * 3600);
    EXPECT_EQ(Missions(), visit.missions) << ServerTime::Now - noon;
  }

  for (int i = 0; i < 2; ++i) Win("battle_1_1");
  Later(3 * day);
  Collect("t_daily");
  EXPECT_EQ(Held("PvP"), 5);
  EXPECT_EQ(Missions(), "daily 0/2, first done, hurry 0/1, ") << "and today's is still to be done";
}

TEST_F(MissionsTest, ADayCountsWhileTheRewardOfAnotherWaits) {
  for (int i = 0; i < 2; ++i) Win("battle_1_1");
  Later(day);
  for (int i = 0; i < 2; ++i) Win("battle_1_1");
  Later(day);
  Win("battle_1_1");
  Collect("t_daily");
  EXPECT_EQ(Missions(), "daily 1/2, first done, hurry 0/1, ") << "but none of the day before";
  Win("battle_1_1");
  Collect("t_daily");
  EXPECT_EQ(Held("PvP"), 10);
}

TEST_F(MissionsTest, TheHarderOnesOfADayFollowTheEasierOnes) {
  const auto has = [&](const char* id) { return missions.GetMissionByProtoID(id) != nullptr; };
  EXPECT_TRUE(has("u_easy") && !has("u_hard"));
  for (int i = 0; i < 2; ++i) Win("battle_1_1");
  Collect("t_daily");
  EXPECT_FALSE(has("u_hard")) << "not before all are collected";
  Collect("u_easy");
  EXPECT_TRUE(has("u_hard"));
  Later(day);
  EXPECT_TRUE(has("u_easy") && !has("u_hard"));

  const auto collectTheEasierOnes = [this] {
    for (int i = 0; i < 2; ++i) Win("battle_1_1");
    for (const char* id : {"t_daily", "u_easy"}) Collect(id);
  };
  collectTheEasierOnes();
  Win("battle_1_1");
  Later(day);
  Win("battle_1_1");
  Collect("u_hard");
  collectTheEasierOnes();
  EXPECT_EQ(missions.GetMissionByProtoID("u_hard")->State, MissionInstance::MissionState::Active)
      << "what was done before it would have been there counts for nothing";
}

}  // namespace
