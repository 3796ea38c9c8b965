#include "game/cellar/OptionsManager.h"
#include "game/data/records/CampaignPrototype.h"
#include "tests/game/campaign/Fixtures.h"

namespace {

struct HalfwayMapTest : MapTest {
  HalfwayMapTest() : MapTest("rich", R"({"Won": 3})") {}
};

TEST_F(HalfwayMapTest, TheShipLeadsToTheNextBattle) {
  OpenMap();
  EXPECT_EQ(Selected(), "node4");
  Look("map");
  EXPECT_EQ(GoHome(), 1);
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

}  // namespace
