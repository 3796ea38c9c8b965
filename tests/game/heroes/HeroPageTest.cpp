#include "game/heroes/room/HeroesSkyholmRoom.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"

namespace {

struct HeroPageTest : HubTest {
  HeroPageTest() : HubTest("rich", R"({"Heroes": 9, "Rank": 3})") {}
};

TEST_F(HeroPageTest, FromTheHubToAHeroAndBack) {
  Tap("Heroes");
  Look("heroes-library");
  Tap("View/Heroes/brannoch");
  Look("heroes-profile");
  EXPECT_EQ(Hub()->GetActiveRoom()->roomName, "HeroesRoom");
  Back();
  Back();
  EXPECT_TRUE(Until(IsInHub));
}

}  // namespace
