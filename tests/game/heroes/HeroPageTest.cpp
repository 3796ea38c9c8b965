#include "game/heroes/levels/HeroLevelUpUC.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"

namespace {

// Nine heroes of rank 3 at the top of their levels; three more can be unlocked.
struct HeroPageTest : HubTest {
  explicit HeroPageTest(const std::string& changes = R"({"Heroes": 9, "Rank": 3})") : HubTest("rich", changes) {}

  static std::shared_ptr<CharacterInstance> Hero(const std::string& id) {
    return App().GetProfile().CharacterManager().GetCharacterByProtoId(id);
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
  EXPECT_TRUE(Reads("Odrun") || !Reads("Brannoch"));
  Back();
  Back();
  EXPECT_TRUE(Until(IsInHub));
}

TEST_F(HeroPageTest, AHeroRisesToTheNextRankAndThenLearns) {
  Open("brannoch");
  const int32_t level = Hero("brannoch")->Level();
  Tap("Level/Open");
  Look("heroes-learn");
  Tap("Items/xpitem_page");
  Look("heroes-amount");
  Tap("Frame/Take");
  Look("heroes-cart");
  Tap("Auto");
  Look("heroes-auto");
  Tap("Level/Pay");
  Pass(1);
  KeepPicture("heroes-level-effect");
  EXPECT_GT(Hero("brannoch")->Level(), level);
  Pass(6);
  Look("heroes-level-stats");
  Tap("Frame/Ok");
  Look("heroes-after");

  Tap("RankUp");
  Pass(0.5f);
  KeepPicture("heroes-rank-effect");
  EXPECT_EQ(Hero("brannoch")->Rank(), 4);
  Pass(2);
  Look("heroes-rank-stats");
  Tap("Frame/Ok");
  GoHome();
}

}  // namespace
