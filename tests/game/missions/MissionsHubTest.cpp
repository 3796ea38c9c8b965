#include "game/campaign/MapSkyholmRoom.h"
#include "game/missions/MissionAlertUIController.h"
#include "game/missions/MissionsItemHub.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"

namespace {

class MissionsHubTest : public HubTest {
 protected:
  using Names = std::vector<std::string>;
  explicit MissionsHubTest(const std::string& player = "new", const std::string& changes = R"({"Level": 2})")
      : HubTest(player, changes) {}

  void Open() {
    Tap("Missions");
    if (!Screen::Named("Frame/Continue").empty()) Tap("Frame/Continue");
  }
  // The missions on the screen, from top to bottom.
  static Names Listed() {
    Names names;
    for (const Ref<MissionsItemHub>& item : World::FindAll<MissionsItemHub>())
      names.push_back(item->MissionProtoID());
    std::ranges::sort(names, std::greater(),
                      [](const std::string& id) { return Screen::Named(id).at(0)->Position().y; });
    return names;
  }
};

TEST_F(MissionsHubTest, ADetailLeadsToWhereItIsFulfilledAndBack) {
  Tap("Board");
  Look("missions-explanation");
  Tap("Frame/Continue");
  Look("missions-today");
  EXPECT_TRUE(App().GetProfile().ProfileData().HasSeen("FTUE_SawMissions"))
      << "no lesson leads here any more";
  Tap("mission_daily_battles/Action");
  Look("missions-details");
  Tap("Frame/Buttons/Go");
  EXPECT_TRUE(
      Until([] { return IsInRoom() && Hub()->GetActiveRoom()->roomName == MapSkyholmRoom::RoomName; }));
  Back();
  EXPECT_TRUE(Says("A day's work"));
  Tap("mission_daily_wheel/Action");
  Tap("Frame/Buttons/Go");
  EXPECT_TRUE(Until([this] { return Says("The lucky wheel"); }));
  Back();
  EXPECT_TRUE(Says("A day's work"));

  EXPECT_TRUE(Reads("A new day in"));
  Tap("Tabs/Story");
  Look("missions-story");
  EXPECT_FALSE(Reads("A new day in")) << "the story does not change with the day";
  EXPECT_EQ(Listed(), (Names{"mission_story_1_a", "mission_story_1_guest", "mission_story_1"}))
      << "the next step, who may join, and the chapter";
  Tap("mission_story_1_a/Title");
  Tap("Frame/Buttons/Go");
  EXPECT_TRUE(Says("Right back")) << "the next battle on the road";
  Back();
  EXPECT_TRUE(Says("The first promise")) << "the tab is the same";
  Tap("Tabs/Achievements");
  Look("missions-achievements");
  EXPECT_EQ(GoHome(), 1);
}

TEST_F(MissionsHubTest, WhoHasDoneAllFindsThePlatformsAchievements) {
  Open();
  App().GetProfile().MissionManager().Load(Json::Value::Object(), Json::Value::Object(), false);
  Tap("Tabs/Achievements");
  Tap("Platform");
  EXPECT_TRUE(Until([this] { return Reads(" earned, "); }));
  GoHome();
}

// The new missions appear even if the server refuses the first request for them.
TEST_F(MissionsHubTest, ANewDayBringsItsMissionsToWhoIsLooking) {
  Open();
  App().GetProfile().MissionManager().Load(Json::Value::Object(), Json::Value::Object(), false);
  server.Refuse("OnReturnToSkyholm");
  TurnTheDay();
  Pass(2);
  server.Refuse("");
  Pass(35);
  EXPECT_TRUE(Says("A day's work"));
  GoHome();
}

struct RichMissionsHubTest : MissionsHubTest {
  RichMissionsHubTest() : MissionsHubTest("rich", R"({"Heroes": 9, "Rank": 3, "HeroLevel": 20, "Won": 8})") {}
};

TEST_F(RichMissionsHubTest, WhatIsDonePaysOnce) {
  Open();
  EXPECT_EQ(Listed().at(0), "mission_company") << "it opens on what can be collected";
  Look("missions-collect");
  Back();
  Cross({.open =
             [&] {
               Open();
               Tap("Tabs/Achievements");
             },
         .button = "mission_company/Action",
         .action = "CollectMission",
         .refused = [&] { EXPECT_TRUE(Says("Nothing has been changed. Please try again in a moment.")); },
         .done =
             [&] {
               KeepPicture("missions-collected");
               Tap("CollectButton");
               EXPECT_EQ(Listed().at(0), "mission_company_2");
             }});
}

TEST_F(RichMissionsHubTest, TheGameBeginsAnewOverAReward) {
  Open();
  Tap("mission_company/Action");
  EXPECT_FALSE(Screen::Named("CollectButton").empty());
  App().Relaunch();
  EXPECT_TRUE(Until([] { return !IsBooted(); }) && Until(IsInHub));
}

TEST_F(MissionsHubTest, ABannerSaysTheMostPressingNews) {
  using enum MissionManager::MissionAlertStatus;
  const std::string daily = "mission_daily_battles", story = "mission_story_1_a";
  const struct {
    MissionAlertUIController::Alerts alerts;
    const char *title, *name;
  } cases[] = {{{{daily, Activated}}, "A new mission", "A day's work"},
               {{{story, Collectable}}, "Mission accomplished", "The first promise"},
               {{{daily, Activated}, {story, Activated}}, "2 new missions", ""},
               {{{daily, Activated}, {story, Collectable}}, "News from the board: 2 missions", ""},
               {{{"not_held", FailureWarning}}, "Mission accomplished", ""}};
  for (const auto& [alerts, title, name] : cases) {
    const auto data = MissionAlertUIController::BuildMissionAlertDataFromAlerts(alerts);
    EXPECT_EQ(data->title, title);
    EXPECT_EQ(data->missionName, name);
  }
  const auto hurry = MissionAlertUIController::BuildMissionAlertDataFromAlerts(
      {{daily, FailureWarning}, {story, Activated}});
  EXPECT_TRUE(hurry->title.starts_with("Runs out in ")) << hurry->title;

  MissionAlertUIController::Show({{story, Collectable}}, {});
  EXPECT_TRUE(Says("The first promise"));
  Pass(1);
  Look("missions-alert");
  MissionAlertUIController::Show({{daily, Activated}}, {});
  EXPECT_TRUE(Until([&] { return !LabelThatSays("The first promise"); })) << "it goes by itself";
  EXPECT_FALSE(LabelThatSays("A day's work"));
}

}  // namespace
