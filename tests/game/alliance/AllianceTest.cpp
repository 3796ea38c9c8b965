#include "engine/toolkit/Sprite.h"
#include "game/cellar/ServerTime.h"
#include "game/teams/VersusUIHub.h"
#include "tests/game/alliance/Fixtures.h"

namespace {

TEST_F(AlliancesTest, AWandererFindsAPlaceAtATable) {
  Tap("AllianceMissions");
  EXPECT_TRUE(Says("Missions are for alliances"));
  GoHome();
  Tap("Alliance");
  EXPECT_TRUE(Reads("Still have a place for you"));
  Look("alliance-join");
  std::vector<std::string> names;
  for (const auto& name : Screen::Named("Entries/Name")) names.push_back(name->Get<Label>()->Text());
  Tap("Others");
  for (const std::string& name : names) EXPECT_FALSE(Reads(name));
  Tap("Tabs/Store");
  Look("alliance-what-for");
  Tap("Tabs/Join");
  Type("Search", "ab");
  Tap("Find");
  EXPECT_TRUE(Says("A little more, please"));
  Back();
  Type("Search", "thistle\\\"[FF0000]");
  Tap("Find");
  EXPECT_TRUE(Reads("No alliance has this in its name"));
  Type("Search", "bell and");
  Tap("Find");
  EXPECT_TRUE(Reads("Bell and Thistle"));
  Tap("Entries/Name");
  Look("alliance-card");
  Tap("Player/Inspect");
  Look("alliance-leader");
  EXPECT_TRUE(Reads("Isolde Thorn"));
  Back();
  const Vec2 ask = Reach("Entries/Join");
  Input::Tap(ask);
  EXPECT_TRUE(Until([] { return Reads("You have asked"); }));
  Input::Tap(ask);
  Settle();
  EXPECT_TRUE(Reads("You have asked")) << "a double click takes nothing back";
  Pass(0.5f);
  Look("alliance-asked");
  Tap("Entries/Cancel");
  EXPECT_FALSE(Reads("You have asked"));
  Tap("Entries/Join");

  GoHome();
  Tap("Alliance");
  EXPECT_TRUE(Reads("Isolde Thorn") && Reads("Bell and Thistle"));
  Look("alliance-member");
  Tap("Tabs/Members");
  EXPECT_TRUE(Reads("Ada") && Reads("Leader"));
  Pass(0.5f);
  Look("alliance-members");
  Tap("Tabs/Alliance");
  Tap("Leave");
  Tap("Ok");
  EXPECT_TRUE(Reads("Still have a place for you"));
}

TEST_F(AlliancesTest, AnAllianceIsFoundedAndRun) {
  Tap("Alliance");
  Tap("Tabs/Create");
  Look("alliance-create");
  Tap("Edit");
  Look("alliance-emblems");
  Tap("Choose");
  Type("Form/Name", "[FF0000]Kettle");
  Tap("Form/Create");
  Tap("Ok");
  EXPECT_TRUE(Says("Not like that"));
  Back();
  EXPECT_TRUE(Reads("6/24"));
  Tap("Tabs/Join");
  Tap("Tabs/Create");
  EXPECT_TRUE(Reads("Kettle")) << "the screen keeps what was filled in";
  Tap("Form/Create");
  Tap("Ok");
  Tap("Ok");
  EXPECT_TRUE(Reads("Led by Ada"));
  Look("alliance-leader");
  Type("Description", "We boil \\ \"water\" [b]well[/b]");
  Tap("Description/Save");
  EXPECT_TRUE(Says("Not like that"));
  Back();
  Tap("Tabs/Requests");
  Look("alliance-requests");
  Tap("Accept");
  Tap("Tabs/Members");
  Look("alliance-leading");
  Tap("Promote");
  Tap("Ok");
  EXPECT_TRUE(Reads("Officer"));
  Tap("Remove");
  Tap("Ok");
  EXPECT_TRUE(Reads("1/20"));
  Tap("AllianceMemberEntryUI");
  EXPECT_TRUE(Reads("Look closer")) << "also at one's own heroes";
}

TEST_F(AlliancesTest, TheScreensSurviveWhatGoesWrong) {
  Cross({.open =
             [&] {
               Tap("Alliance");
               Type("Search", "bell and");
               Tap("Find");
             },
         .button = "Entries/Join",
         .action = "MakeRequest",
         .woken = [&] { EXPECT_TRUE(Reads("Bell and Thistle")); },
         .refused = [&] { EXPECT_FALSE(Reads("You have asked")); },
         .done = [&] { EXPECT_TRUE(Reads("You have asked")); }});
  GoHome();
  Cross({.open = [&] { Tap("Alliance"); }, .button = "Missions"});
  Cross({.open =
             [&] {
               Tap("Alliance");
               Tap("Leave");
             },
         .button = "Ok",
         .action = "LeaveAlliance",
         .woken = [] {},
         .refused = [&] { EXPECT_FALSE(Reads("Still have a place")) << "nobody has left"; },
         .done = [&] { EXPECT_TRUE(Reads("Still have a place")); }});
}

TEST_F(AlliancesTest, AnAllianceIsPaidForOnce) {
  Cross({.open =
             [&] {
               Tap("Alliance");
               Tap("Tabs/Create");
               Type("Form/Name", "Kettle");
               Tap("Form/Create");
             },
         .button = "Ok",
         .action = "CreateAlliance",
         .woken = [] {},
         .done = [&] { EXPECT_EQ(App().GetProfile().GetCurrency("Tempus"), 100000 - 50); }});
}

TEST_F(AlliancesTest, WhoLeavesWhileAnAllianceIsFoundedIsToldOfIt) {
  Tap("Alliance");
  Tap("Tabs/Create");
  Type("Form/Name", "Kettle");
  Tap("Form/Create");
  const Vec2 ok = Reach("Ok");
  server.SetSilent(true);
  Input::Tap(ok);
  Pass(0.3f);
  Back();
  Pass(2);
  server.SetSilent(false);
  EXPECT_TRUE(Says("It is founded"));
}

struct WantedHeroesTest : AlliancesTest {
  WantedHeroesTest() : AlliancesTest(R"({"Heroes": 9, "Won": 16})") {}

  static std::string MarkOf(const std::string& hero, const std::string& place = "Heroes") {
    const auto marks = Screen::Named(place + "/" + hero + "/Modifier");
    return marks.empty() ? "" : marks[0]->Get<Sprite>()->SpriteName();
  }
  void Join(int64_t mission) {
    constexpr int64_t length = 84 * 3600, missions = 6;
    ComeTo(((ServerTime::Now / length / missions + 1) * missions + mission) * length);
    // The long table asks for its new day a little later, and a tap at that very moment would be lost.
    EXPECT_TRUE(Until([this] { return server.Answered("GetSurvivalModeInfo") > 0; }));
    GoHome();
    Found("Kettle");
    GoHome();
  }
};

TEST_F(WantedHeroesTest, WantsItsHeroesOnHeroicMaps) {
  Join(2);
  Tap("Alliance");
  Tap("Missions");
  EXPECT_TRUE(Reads("Wolves at the locks") && Reads("on heroic maps these heroes add points"));
  Look("alliance-mission-story");
  GoHome();
  VersusScreenParams::GenerateParams("battle_1_1").Show();
  ASSERT_TRUE(Settle());
  EXPECT_EQ(MarkOf("odrun"), "");
  GoHome();
  VersusScreenParams::GenerateParams("battle_1_1_heroic").Show();
  ASSERT_TRUE(Settle());
  EXPECT_EQ(MarkOf("odrun"), "icon_alliance_mission");
}

TEST_F(WantedHeroesTest, AMissionThatDoesNotComeIsAskedForAgain) {
  Join(2);
  server.Refuse("GetMissionInfo");
  Tap("Alliance");
  Tap("Missions");
  ASSERT_TRUE(Says("Try again"));
  server.Refuse("");
  TapWhatSays("Try again");
  EXPECT_TRUE(Says("Wolves at the locks"));
}

TEST_F(WantedHeroesTest, ThreatsWantItsHeroesWhereAnyVictoryWillDo) {
  Join(1);
  TapOnRoom("SurvivalModeRoom");
  Tap("Info/Fight");
  EXPECT_EQ(MarkOf("garrick"), "icon_alliance_mission");
  EXPECT_EQ(MarkOf("ashka"), "");
  Look("alliance-mission-threat");
  GoHome();
  VersusScreenParams::GenerateParams("battle_2_2").Show();  // good for bruisers, bad for strikers
  ASSERT_TRUE(Settle());
  EXPECT_EQ(MarkOf("garrick"), "icon_alliance_mission_bonus");
  EXPECT_EQ(MarkOf("vesh"), "icon_negative_versus") << "the warning stays";
  EXPECT_EQ(MarkOf("pell", "Slot4"), "icon_alliance_mission") << "also in the team";
  Look("alliance-mission-stage");
}

}  // namespace
