#include "game/cellar/OptionsManager.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/profile/Profile.h"
#include "tests/game/campaign/Fixtures.h"

namespace {

struct HalfwayMapTest : MapTest {
  HalfwayMapTest() : MapTest("rich", R"({"Won": 3})") {}
};

TEST_F(HalfwayMapTest, TheShipLeadsToTheNextBattle) {
  OpenMap();
  EXPECT_EQ(Selected(), "node4");
  EXPECT_FALSE(Reads("Take a breath")) << "there is energy for many battles";
  Look("map");
  Tap("Bar/BackButton");
  EXPECT_TRUE(Until(IsInHub)) << "the way back is where it is on every screen";
}

TEST_F(HalfwayMapTest, AMapThatIsLeftWhileItLoadsBringsNoNodeOfAnother) {
  const auto remembered = [] {
    return App().GetOptionsManager().GetStringSlow(MapManager::PreviousNodeKey, "");
  };
  OpenMap();
  GoHome();
  EXPECT_EQ(remembered(), "node4");
  OpenMap();
  Map()->ViewMap("", Map()->CurrentCampaign()->Maps.at(1).NormalMapID(), {});
  Map()->Teardown();
  EXPECT_EQ(remembered(), "");
}

struct TiredMapTest : MapTest {
  TiredMapTest() : MapTest("rich", R"({"Won": 3, "Currencies": {"Energy": 9}})") {}
};

TEST_F(TiredMapTest, WhoCanPayForOneMoreBattleHearsWhereEnergyComesFrom) {
  App().GetProfile().ProfileData().TryMarkAsTempSeen("FTUE_FirstVictory");
  OpenMap();
  EXPECT_TRUE(Says("Take a breath"));
  Back();
  GoHome();
  OpenMap();
  EXPECT_FALSE(Reads("Take a breath"));
}

}  // namespace
