#include "game/arena/PvPMatchManager.h"
#include "game/arena/PvpUIController.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct PvpTest : FightTest {
  explicit PvpTest(const std::string& changes = "{}") : FightTest("ready", changes) {}

  static PvPMatchManager& Arena() { return App().GetProfile().PvPMatchManager(); }
  static bool Reads(const std::string& part) {
    return std::ranges::any_of(Screen::Texts(),
                               [&](const std::string& text) { return text.find(part) != text.npos; });
  }
  void EnterArena() {
    TapOnRoom("MapTerminalRoom");
    Tap("schedule_arena/PvP");
    ASSERT_TRUE(Until([] { return Arena().MatchData() && !Arena().MatchData()->matchList.empty(); }));
    ASSERT_TRUE(Settle());
    if (!Screen::Named("Frame/First").empty()) Tap("Frame/Close");
  }
  void Fight() {
    Tap("Costbutton");
    AwaitBattle();
  }
};

TEST_F(PvpTest, ANewcomerReadsTheRulesAndLooksAround) {
  TapOnRoom("MapTerminalRoom");
  EXPECT_TRUE(Settle());
  Look("arena-tournaments");
  Tap("schedule_arena/PvP");
  EXPECT_TRUE(Says("The rules") && Settle());
  Look("arena-rules");
  Tap("Frame/Second");
  EXPECT_TRUE(Reads("defend you"));
  Tap("Frame/Close");
  EXPECT_EQ(Screen::Named("Rows/Match").size(), 5);
  Look("arena");
  Tap("Tabs/Logs");
  EXPECT_TRUE(Reads("Nobody has attacked you"));
  Look("arena-attacks");
  Tap("Tabs/Top");
  EXPECT_TRUE(Until([] { return Screen::Named("Rows/Top").size() == 100; }) && Settle());
  Look("arena-top");
  Tap("Tabs/Rewards");
  Look("arena-leagues");
  GoHome();
}

TEST_F(PvpTest, AVictoryBringsTrophiesAndLeadsBackToTheArena) {
  EnterArena();
  Tap("Rows/Match/Victory/Fight");
  EXPECT_TRUE(Reads("Recommended") || Reads("For a victory"));
  Look("arena-versus");
  Fight();
  Win();
  EXPECT_TRUE(Says("Victory") && Until([] { return !Screen::Named("Back/Arena").empty(); }));
  EXPECT_TRUE(Settle());
  Look("arena-result");
  Tap("Back/Arena");
  EXPECT_TRUE(Says("Beaten") && Settle());
  EXPECT_TRUE(Reads("1 of 5 beaten"));
  EXPECT_GT(App().GetProfile().ProfileData().GetCurrencyRaw(Currency::VictoryPoints), 0);
  Look("arena-beaten", {{1280, 720}});
  GoHome();
}

}  // namespace
