#include "engine/toolkit/Sprite.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/missions/find/FindFrameHub.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"

namespace {

// All heroes are legends.
class PrestigeTest : public HubTest {
 protected:
  explicit PrestigeTest(
      const std::string& changes = R"({"Heroes": 9, "Rank": 6, "HeroLevel": 60, "Level": 40})")
      : HubTest("rich", changes) {}

  static std::shared_ptr<CharacterInstance> Hero(const std::string& name = "brannoch") {
    return App().GetProfile().CharacterManager().GetCharacterByProtoId(name);
  }
  // The golden steps of a move: "*" if taken, "." if not.
  static std::string Steps(const std::string& move) {
    std::string steps;
    for (const Ref<Sprite>& star : Screen::Named(move + "/Stars").at(0)->GetAllInTree<Sprite>())
      steps += star->SpriteName() == "star_legend" ? "*" : ".";
    return steps;
  }
  void Open() {
    UIHeroProfileHub::Show(Hero()->ID(), false, false);
    EXPECT_TRUE(Settle());
  }
};

TEST_F(PrestigeTest, ALegendBeginsAnewAndIsStronger) {
  Open();
  Look("prestige-page");
  Tap("Prestige/Prestige");
  Look("prestige");
  const int32_t power = Hero()->GetPower();
  Tap("Takes/Begin");
  Look("prestige-confirm");
  Back();
  EXPECT_EQ(Hero()->PrestigeCount(), 0);
  Tap("Takes/Begin");
  Tap("Frame/Accept");
  EXPECT_TRUE(Until([] { return Hero()->PrestigeCount() == 1; }));
  EXPECT_GT(Hero()->GetPower(), power);
  Pass(8);
  EXPECT_TRUE(Settle());
  Look("prestige-done");
  Tap("Prestige/Prestige");
  const float strength = std::round(Hero()->GetBaseStat(HeroStat::Strength, 6, 60, 1));
  const auto bonus = [strength](float part) { return "+" + std::to_string(std::lround(part * strength)); };
  EXPECT_TRUE(Reads(bonus(0.05f) + "  >  " + bonus(0.1f))) << "the first time counts on";
  Look("prestige-again");
  Back();

  // The new beginning brings points for the golden steps.
  EXPECT_EQ(Hero()->AscendedTalentPoints(), 2);
  EXPECT_EQ(Steps("heroability1"), "..");
  Tap("Abilities/heroability1");
  EXPECT_EQ(Steps("brannoch_knock"), "..");
  Tap("View/Grid/brannoch_knock/Legend");
  Look("prestige-learn");
  Tap("Right/Next/LegendaryButton");
  EXPECT_EQ(Hero()->AscendedTalentPoints(), 1);
  EXPECT_TRUE(Reads("As a legend also one enemy: Stunned"));
  KeepPicture("prestige-learned");
  EXPECT_EQ(Steps("brannoch_knock"), "*.");
  Back();
  EXPECT_EQ(Steps("heroability1"), "*.");
  KeepPicture("prestige-steps");
  GoHome();
}

struct PoorLegendTest : PrestigeTest {
  PoorLegendTest()
      : PrestigeTest(R"({"Heroes": 1, "Rank": 6, "HeroLevel": 60, "Level": 40, "Rewards": []})") {}
};

TEST_F(PoorLegendTest, WhoLacksShardsIsLedToThem) {
  Open();
  Tap("Prestige/Prestige");
  EXPECT_TRUE(Reads("still missing"));
  Look("prestige-shards");
  Tap("Takes/Find");
  EXPECT_TRUE(World::FindFirst<FindFrameHub>());
  GoHome();
}

struct YoungHeroTest : PrestigeTest {
  YoungHeroTest() : PrestigeTest(R"({"Heroes": 1, "Rank": 5, "HeroLevel": 50})") {}
};

TEST_F(YoungHeroTest, WhoIsNotFarEnoughReadsWhatItIsAbout) {
  Open();
  EXPECT_TRUE(Screen::Named("Prestige/Prestige").at(0)->GetAllInTree<Sprite>().at(0)->Desaturated());
  Tap("Prestige/Prestige");
  EXPECT_TRUE(Reads("A legend of level 60"));
  Look("prestige-info");
}

TEST_F(PrestigeTest, ALookIsPaidOnceAndThenChosen) {
  const std::string legend = Hero()->GetModelPrefabAsset();
  Open();
  Tap("Prestige/Look");
  Look("look");
  const int64_t before = App().GetProfile().ProfileData().GetCurrencyRaw("Tempus");
  Tap("Frame/Accept");
  EXPECT_TRUE(Until([&] { return Hero()->GetModelPrefabAsset() != legend; }));
  EXPECT_TRUE(Settle());
  EXPECT_EQ(App().GetProfile().ProfileData().GetCurrencyRaw("Tempus"), before - 20);
  Look("look-changed");
  Tap("Prestige/Look");
  EXPECT_TRUE(Until([&] { return Hero()->GetModelPrefabAsset() == legend; }));
  EXPECT_EQ(App().GetProfile().ProfileData().GetCurrencyRaw("Tempus"), before - 20);
}

TEST_F(PrestigeTest, BeginningAnewSurvivesWhatScreensGoThrough) {
  Cross({.open =
             [&] {
               Open();
               Tap("Prestige/Prestige");
               Tap("Takes/Begin");
             },
         .button = "Frame/Accept",
         .action = "Prestige"});
}

TEST_F(PrestigeTest, BuyingALookSurvivesWhatScreensGoThrough) {
  Cross({.open =
             [&] {
               Open();
               Tap("Prestige/Look");
             },
         .button = "Frame/Accept",
         .action = "ActivateChangeSkin"});
}

}  // namespace
