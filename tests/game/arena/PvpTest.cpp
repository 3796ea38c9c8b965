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
    ASSERT_TRUE(Until([] { return Arena().MatchData() && !Arena().MatchData()->matchList.empty(); }));
    ASSERT_TRUE(Settle());
    if (!Screen::Named("Frame/First").empty()) Tap("Frame/Close");
  }
};

TEST_F(PvpTest, ANewcomerReadsTheRulesAndLooksAround) {
  TapOnRoom("MapTerminalRoom");
  EXPECT_TRUE(Says("The rules") && Settle());
  Look("arena-rules");
  Tap("Frame/Second");
  EXPECT_TRUE(Reads("stand guard") || Reads("first team"));
  Tap("Frame/Close");
  EXPECT_EQ(Screen::Named("Match").size(), 5);
  Look("arena");
  Tap("Tabs/Logs");
  EXPECT_TRUE(Reads("Nobody has attacked you"));
  Look("arena-attacks");
  Tap("Tabs/Top");
  EXPECT_TRUE(Until([] { return Screen::Named("Top").size() > 100; }) && Settle());
  EXPECT_EQ(Screen::Named("Top").size(), 101) << "with the tab itself";
  Look("arena-top");
  Tap("Tabs/Rewards");
  Look("arena-leagues");
  GoHome();
}

}  // namespace
