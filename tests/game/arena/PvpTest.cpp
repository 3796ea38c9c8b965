#include "game/arena/BattleLogManager.h"
#include "game/arena/PvPMatchManager.h"
#include "game/arena/PvpUIController.h"
#include "game/cellar/ServerTime.h"
#include "game/events/EventCardHubV2.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct PvpTest : FightTest {
  explicit PvpTest(const std::string& changes = "{}") : FightTest("ready", changes) {}

  static PvPMatchManager& Arena() { return App().GetProfile().PvPMatchManager(); }
  // Which tournaments there are besides, and which comes first, goes by the day.
  std::string CardOf(const std::string& tournament) {
    if (!Says(tournament)) throw std::runtime_error("There is no tournament " + tournament);
    Ref<Object> card = &LabelThatSays(tournament)->Owner();
    while (!card->Get<EventCardHubV2>()) card = card->Parent();
    return card->Name();
  }
  void EnterArena() {
    TapOnRoom("MapTerminalRoom");
    Tap(CardOf("The Arena of Dusk") + "/PvP");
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
  Drag({300, 300}, 700);
  KeepPicture("arena-gate");
  TapOnRoom("MapTerminalRoom");
  EXPECT_TRUE(Settle());
  Look("arena-tournaments");
  Tap(CardOf("The Arena of Dusk") + "/PvP");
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
  PutAway(3600);
  Win();
  EXPECT_TRUE(Says("Victory") && Until([] { return !Screen::Named("Back/Arena").empty(); }));
  EXPECT_TRUE(Settle());
  Look("arena-result");
  Tap("Back/Arena");
  EXPECT_TRUE(Says("Beaten") && Settle());
  EXPECT_TRUE(Reads("1 of 5 beaten"));
  EXPECT_GT(App().GetProfile().ProfileData().GetCurrencyRaw(Currency::VictoryPoints), 0);
  Look("arena-beaten");
  GoHome();
}

TEST_F(PvpTest, ADefeatIsAvenged) {
  EnterArena();
  const int64_t now = ServerTime::Now;
  const auto isBeaten = [](const BattleLogManager::Entry& entry) { return entry->defeated; };
  for (int64_t tries = 1; !std::ranges::any_of(App().GetPvpUIController().GetLogsList(), isBeaten); ++tries) {
    ASSERT_LT(tries, 20) << "no rival ever wins";
    server.RestartAt(now + tries * 16 * 3600);
    Tap("Tabs/Rewards");
    Tap("Tabs/Logs");
  }
  Look("arena-attacked");
  Tap("Rows/Log/Fight");
  Fight();
  Lose();
  EXPECT_TRUE(Says("Defeat") && Until([] { return !Screen::Named("Back/Arena").empty(); }) && Settle());
  Look("arena-defeat");
  Tap("Back/Arena");
  EXPECT_TRUE(Says("Not avenged"));
}

TEST_F(PvpTest, NothingIsPaidTwice) {
  Cross({.open =
             [&] {
               EnterArena();
               Tap("Side/Refresh");
             },
         .button = "Buttons/Ok",
         .action = "GetNewMatchList"});
}

TEST_F(PvpTest, AnOpponentIsLookedAt) {
  EnterArena();
  Tap("Rows/Match/Hero");
  Look("arena-card");
  Tap("Opponent/Inspect");
  Look("arena-inspect");
  Tap("Bar/BackButton");
  Tap("Tabs/Top");
  Tap("Rows/Top/Hero");
  Tap("Opponent/Inspect");
  EXPECT_EQ(server.Answered("InspectPvPProfile"), 1);
  GoHome();
}

struct EagerPvpTest : PvpTest {
  EagerPvpTest() : PvpTest(R"({"Currencies": {"Stamina": 80}})") {}
};

TEST_F(EagerPvpTest, WhoBeatsAllFiveEntersALeagueAndIsPaidExtra) {
  EnterArena();
  bool enteredLeague = false;
  for (int32_t match = 0; match < 5; ++match) {
    Tap("Rows/Match/Victory/Fight");
    Fight();
    Win();
    ASSERT_TRUE(Until([] { return !Screen::Named("Back/Arena").empty(); }) && Settle());
    for (int32_t i = 0; Screen::Named("Back/Arena").empty() && i < 3; ++i) {
      Back();  // a new level is told over the result
      EXPECT_TRUE(Settle());
    }
    if (!enteredLeague && (enteredLeague = Reads("Welcome to the"))) Look("arena-league");
    Tap("Back/Arena");
  }
  EXPECT_TRUE(enteredLeague);
  Tap("Side/CollectButton");
  EXPECT_TRUE(Says("All five!"));
  Look("arena-prize");
  Tap("CollectButton");
  EXPECT_TRUE(Reads("0 of 5 beaten"));
  GoHome();
}

}  // namespace
