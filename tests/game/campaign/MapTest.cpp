#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/cellar/OptionsManager.h"
#include "game/cellar/ServerTime.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/floating/FloatersUIController.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"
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

TEST_F(HalfwayMapTest, AThrowGoesAsFarOnAQuickScreen) {
  const auto way = [this](float rate, float speed, const auto& place) {
    const float before = place();
    Vec2 finger(640, 100);
    Input::Add({InputEvent::Kind::FingerDown, 0, finger});
    for (float time = 0; time < 0.1f; time += 1 / rate) {
      Step(1 / rate);
      Input::Add({InputEvent::Kind::FingerMove, 0, finger += Vec2(speed / rate, 0)});
    }
    Step(1 / rate);
    Input::Add({InputEvent::Kind::FingerUp, 0, finger});
    for (int32_t frames = 0; frames < 2 * rate; ++frames) Step(1 / rate);
    return std::abs(place() - before);
  };
  const auto eye = [] { return Eye().x; };
  const float usual = way(60, 600, eye);
  EXPECT_NEAR(way(100, -600, eye) / usual, 1, 0.1f);
  OpenMap();
  const auto node = [] { return Screen::PixelOf(Node("node4").Owner()).x; };
  const float usualOnMap = way(60, 600, node);
  EXPECT_NEAR(way(100, -600, node) / usualOnMap, 1, 0.1f);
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

TEST_F(HalfwayMapTest, ItsCloudsFillWindowsOfEveryShape) {
  for (const auto& [width, height] : {std::pair(2560, 1080), {720, 1280}}) {
    Graphics::SetSize(width, height);
    FollowLink("zone=map&id=proto_map_campaign1_chapter1_normal");
    Bounds seen;
    for (const Vec3& corner : {Vec3(-0.5f, -0.5f, 0), Vec3(0.5f, 0.5f, 0)})
      seen.Grow(Camera::Main()->WorldToViewport(Screen::Named("Inside/Backdrop").at(0)->ToWorld(corner)));
    EXPECT_TRUE(seen.low.x <= 0 && seen.low.y <= 0 && seen.high.x >= 1 && seen.high.y >= 1) << width;
    GoHome();
  }
}

TEST_F(HalfwayMapTest, ItKeepsItsFacesAndItsViewInAWindowThatChangesItsShape) {
  OpenMap();
  const auto faces = [] {
    return World::FindFirst<FloatersUIController>()->Owner().GetAllInTree<ItemRewardIconHub>().size();
  };
  const auto place = [] { return Screen::PixelOf(Node("node4").Owner()); };
  const auto before = std::pair(faces(), place());
  EXPECT_GT(before.first, 0u);
  for (const auto& [width, height] : {std::pair(1920, 1080), {900, 720}, {1280, 720}}) {
    Graphics::SetSize(width, height);
    Pass(0.5f);
    EXPECT_EQ(faces(), before.first) << width;
  }
  EXPECT_LT(Distance(place(), before.second), 2);
}

TEST_F(HalfwayMapTest, TheFirstVictoryBesideTheRoadPaysWhatTheDrawerSays) {
  const auto purse = [] {
    const Profile& player = App().GetProfile();
    return std::pair(player.GetCurrency(Currency::Tempus), player.GetCurrency(Currency::HeroPoints));
  };
  const auto promised = [](const char* label) {
    return std::stoi(Screen::Named(label).at(0)->Get<Label>()->Text());
  };
  FollowLink("zone=battle&map=proto_map_campaign1_chapter1_normal&id=trial_1_1");
  Tap("LootButton");
  KeepPicture("trial-drawer");
  const auto [stones, gold] = std::pair(promised("Stones"), promised("Gold"));
  EXPECT_GT(stones, 0);
  const auto before = purse();
  EnterBattle("trial_1_1");
  Win();
  EXPECT_EQ(purse(), std::pair(before.first + stones, before.second + gold));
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

struct HighRoadTest : MapTest {
  HighRoadTest() : MapTest("rich", R"({"Heroes": 9, "Rank": 5, "HeroLevel": 40, "Won": 8})") {}
};

TEST_F(HighRoadTest, ItsMedalsAreShownBeforeTheyCome) {
  FollowLink("zone=battle&map=proto_map_campaign1_chapter1_heroic&id=battle_1_1_heroic");
  const auto sprites = Screen::Named("Rewards").at(0)->GetAllInTree<Sprite>();
  EXPECT_TRUE(std::ranges::any_of(sprites, [](const auto& one) { return one->SpriteName() == "legend"; }));
  const int64_t before = App().GetProfile().GetCurrency(Currency::AscensionPoints);
  EnterBattle("battle_1_1_heroic");
  Win();
  EXPECT_EQ(App().GetProfile().GetCurrency(Currency::AscensionPoints), before + 2);
}

struct FurtherOnTheHighRoadTest : MapTest {
  FurtherOnTheHighRoadTest() : MapTest("rich", R"({"Heroes": 9, "Rank": 5, "HeroLevel": 40, "Won": 31})") {}
};

TEST_F(FurtherOnTheHighRoadTest, ItGoesOnWithTheNextChapterAndTellsNothingAgain) {
  OpenMap();
  EXPECT_EQ(ShownMap(), "proto_map_campaign1_chapter3_normal");
  ComeTo(ServerTime::Now + 5);  // the time of the last visit to each road is stored in seconds
  Tap("HardButton");
  WaitForMap();
  EXPECT_EQ(ShownMap(), "proto_map_campaign1_chapter1_heroic") << "of all that are open";
  EnterBattle("battle_1_8_heroic");
  EXPECT_EQ(Stage().EncounterTreatment().CutsceneFor(0, true, true), "");
  Win();
  ReturnToHub();
  GoHome();
  OpenMap();
  EXPECT_EQ(ShownMap(), "proto_map_campaign1_chapter2_heroic");
}

struct HeroicTooSoonTest : MapTest {
  HeroicTooSoonTest() : MapTest("new", R"({"Won": 8})") {}
};

TEST_F(HeroicTooSoonTest, TheMapSaysThatATeamHasNoChance) {
  OpenMap();
  EXPECT_FALSE(Reads("Much too strong")) << "the next battle is only hard";
  Tap("HardButton");
  WaitForMap();
  EXPECT_TRUE(Reads("Much too strong"));
  EXPECT_FALSE(Reads("an hourglass"));
  Look("map-too-strong");
}

}  // namespace
