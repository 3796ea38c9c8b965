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

}  // namespace
