#include "game/heroes/levels/HeroLevelUpUC.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"

namespace {

// Nine heroes of rank 3; the other three can be unlocked.
struct HeroPageTest : HubTest {
  explicit HeroPageTest(const std::string& changes = R"({"Heroes": 9, "Rank": 3})", const std::string& player = "rich")
      : HubTest(player, changes) {}

  static Profile& Player() { return App().GetProfile(); }
  static std::shared_ptr<CharacterInstance> Hero(const std::string& id) {
    return Player().CharacterManager().GetCharacterByProtoId(id);
  }
  static bool Reads(const std::string& part) {
    return std::ranges::any_of(Screen::Texts(),
                               [&](const std::string& text) { return text.find(part) != text.npos; });
  }
  void Open(const std::string& hero) {
    Tap("Heroes");
    Tap("View/Heroes/" + hero);
  }
};

TEST_F(HeroPageTest, FromTheHubToAHeroAndBack) {
  Tap("Heroes");
  Look("heroes-library");
  Tap("View/Heroes/brannoch");
  Look("heroes-profile");
  EXPECT_EQ(Hub()->GetActiveRoom()->roomName, "HeroesRoom");
  Tap("Power");
  Look("heroes-stats");
  Back();
  Tap("Bio");
  Look("heroes-bio");
  Back();
  Tap("Next");
  EXPECT_FALSE(Reads("Brannoch"));
  Tap("Previous");
  EXPECT_TRUE(Reads("Brannoch"));
  EXPECT_EQ(GoHome(), 2) << "the neighbors are no screens of their own";
}

TEST_F(HeroPageTest, WhatACartPromisesIsWhatTheHeroLearns) {
  Open("brannoch");
  Tap("Level/Open");
  Look("heroes-learn");
  Tap("Items/xpitem_page");
  Look("heroes-amount");
  Tap("Frame/Less");
  Tap("Frame/Take");
  Look("heroes-cart");
  const HeroLevelUpUC& cart = App().GetHeroLevelUpController();
  const HeroLevelUpUC::Potential promised = cart.GetPotential("brannoch");
  const int64_t gold = Player().GetCurrency("HeroPoints") - cart.GetCurrencyForShoppingCart("brannoch").Value;
  EXPECT_GT(promised.level, Hero("brannoch")->Level());
  EXPECT_GT(promised.xp, 0);
  Tap("Level/Pay");
  Pass(1);
  KeepPicture("heroes-level-effect");
  EXPECT_EQ(Hero("brannoch")->Level(), promised.level);
  EXPECT_EQ(Hero("brannoch")->XP(), promised.xp);
  EXPECT_EQ(Player().GetCurrency("HeroPoints"), gold);
  Pass(6);
  Look("heroes-level-stats");
  Tap("Frame/Ok");
  Look("heroes-after");

  Tap("Level/Open");
  Tap("Auto");
  EXPECT_EQ(cart.XPToMaxLevel("brannoch"), 0);
  Tap("Auto");
  EXPECT_TRUE(cart.IsShoppingCartEmpty());
  GoHome();
}

TEST_F(HeroPageTest, ACartIsPaidForOnce) {
  Cross({.open =
             [&] {
               Open("ashka");
               Tap("Level/Open");
               Tap("Auto");
             },
         .button = "Level/Pay",
         .action = "ApplyXPItemsToHero",
         .woken = [&] { Reach("Level/Open"); }});
}

TEST_F(HeroPageTest, AHeroRisesOneRankAtATime) {
  Cross({.open = [&] { Open("brannoch"); },
         .button = "Rank/RankUp",
         .action = "RankUp",
         .done =
             [&] {
               EXPECT_EQ(Hero("brannoch")->Rank(), 4);
               Pass(0.5f);
               KeepPicture("heroes-rank-effect");
               Pass(2);
               Look("heroes-rank-stats");
               Tap("Frame/Ok");
             }});
}

TEST_F(HeroPageTest, SomebodyJoinsFromTheLibrary) {
  Cross({.open = [&] { Tap("Heroes"); },
         .button = "vesh/Unlock",
         .action = "RankUp",
         .refused = [&] { Reach("vesh/Unlock"); },
         .done =
             [&] {
               Pass(2);
               EXPECT_TRUE(Says("Vesh") && Settle());
               Look("heroes-joined");
             }});
}

struct LegendTest : HeroPageTest {
  LegendTest() : HeroPageTest(R"({"Heroes": 9, "Rank": 5})") {}
};

TEST_F(LegendTest, TheLastStepMakesALegend) {
  Open("brannoch");
  Look("legend-before");
  Tap("Rank/Info");
  Look("legend-explained");
  Back();
  Tap("Ascend");
  Look("legend-price");
  Tap("Rank/RankUp");
  Pass(2.5f);
  KeepPicture("legend-gathering");
  Pass(1.8f);
  KeepPicture("legend-start");
  Pass(0.5f);
  KeepPicture("legend-flash");
  Pass(0.8f);
  KeepPicture("legend-end");
  Pass(4);
  EXPECT_TRUE(Hero("brannoch")->IsAscended());
  Look("legend-stats");
  Tap("Frame/Ok");
  Look("legend-after");
  GoHome();
  Tap("Heroes");
  Look("legend-library");
}

}  // namespace
