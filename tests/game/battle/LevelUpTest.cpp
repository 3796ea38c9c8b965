#include "game/battle/results/PlayerLevelUpCard.h"
#include "game/battle/results/PlayerLevelUpPopupHub.h"
#include "game/heroes/library/HeroLibraryHub.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"

namespace {

struct LevelUpTest : HubTest {
  explicit LevelUpTest(const std::string& changes = R"({"Level": 9})") : HubTest("new", changes) {}

  void LevelUp() {
    App().GetProfile().LevelUp = true;
    App().GetProfile().PerformPlayerLevelUp();
    ASSERT_TRUE(Until([] { return Popup() != nullptr; }));
  }
  static Ref<PlayerLevelUpPopupHub> Popup() { return World::FindFirst<PlayerLevelUpPopupHub>(); }
  static size_t Cards() { return World::FindAll<PlayerLevelUpCard>().size(); }
  void TapBesideTheCards() {
    Input::Tap({100, 650});
    Pass(0.1f);
  }
};

TEST_F(LevelUpTest, EveryCardLeadsWhereItSays) {
  LevelUp();
  Pass(1.2f);
  KeepPicture("level_up_gathering");
  TapBesideTheCards();
  Pass(0.4f);
  KeepPicture("level_up_burst");
  Pass(3);
  ASSERT_TRUE(Popup()) << "a tap before the end is not taken";
  EXPECT_EQ(Cards(), 4u);
  const int64_t cap = App().GetProfile().GetCurrencySoftMax("Energy");
  EXPECT_TRUE(Screen::Shows(std::to_string(cap)));
  EXPECT_TRUE(Screen::Shows("[00FF00](+" +
                            std::to_string(cap - App().GetProfile().GetCurrencySoftMax("Energy", -1)) + ")"));
  Look("level_up");

  TapWhatSays("Train them");
  ASSERT_TRUE(Until([] { return World::FindFirst<HeroLibraryHub>() != nullptr; }));
  EXPECT_EQ(GoHome(), 1) << "the celebration does not come back";

  LevelUp();
  TapWhatSays("Have a look");
  EXPECT_TRUE(Until(IsInHub));

  LevelUp();
  Pass(5);
  TapBesideTheCards();
  TapBesideTheCards();
  Settle();
  EXPECT_EQ(GoHome(), 0);
}

struct LevelUpInTutorialTest : LevelUpTest {
  LevelUpInTutorialTest() : LevelUpTest(R"({"Level": 2, "SeenFlags": ["FTUE_EnteredFirstBattle"]})") {}
};

TEST_F(LevelUpInTutorialTest, TheCardsLeadNowhere) {
  LevelUp();
  Pass(5);
  EXPECT_EQ(Cards(), 4u);
  EXPECT_FALSE(Screen::Shows("Room to grow")) << "heroes have the same top level as before";
  EXPECT_TRUE(Screen::Named("Go").empty());
  Input::Tap(Screen::PixelOf(World::FindFirst<PlayerLevelUpCard>()->Owner()));
  EXPECT_TRUE(Until(IsInHub)) << "but on, as any other place does";
}

}  // namespace
