#include "game/arena/BattleLogManager.h"
#include "game/arena/PvPMatchManager.h"
#include "game/arena/PvpHub.h"
#include "game/arena/PvpUIController.h"
#include "game/cellar/Moment.h"
#include "game/cellar/ServerTime.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/events/EventCardHubV2.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct PvpTest : FightTest {
  explicit PvpTest(const std::string& changes = "{}") : FightTest("ready", changes) {}

  static PvPMatchManager& Arena() { return App().GetProfile().PvPMatchManager(); }
  // The other tournaments and their order depend on the day.
  std::string CardOf(const std::string& tournament) {
    if (!Says(tournament)) throw std::runtime_error("There is no tournament " + tournament);
    Ref<Object> card = &LabelThatSays(tournament)->Owner();
    while (!card->Get<EventCardHubV2>()) card = card->Parent();
    return card->Name();
  }
  void EnterArena(const std::string& tournament = "The Arena of Dusk") {
    TapOnRoom("MapTerminalRoom");
    Tap(CardOf(tournament) + "/PvP");
    ASSERT_TRUE(Until([] { return Arena().MatchData() && !Arena().MatchData()->matchList.empty(); }));
    ASSERT_TRUE(Settle());
    if (!Screen::Named("Frame/First").empty()) Tap("Frame/Close");
  }
  void Fight() {
    Tap("Costbutton");
    AwaitBattle();
  }
  static int64_t EndOfWeek() {
    const auto& board = App().GetProgressionDataManager().RollingLeaderboardData().GetEntries().front();
    return ServerTime::Now + board.CycleLength - (ServerTime::Now - board.StartDate) % board.CycleLength;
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
  Tap("Rows/Match/Hero");
  EXPECT_TRUE(Reads("Look closer"));
  Back();
  EXPECT_TRUE(!Reads("Look closer") && Reads("Winning streak")) << "the back key closes the card alone";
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
  EXPECT_TRUE(Says("Victory"));
  EXPECT_TRUE(Screen::Named("Share").empty()) << "the result is not complete yet";
  EXPECT_TRUE(Until([] { return !Screen::Named("Back/Arena").empty(); }) && Settle());
  EXPECT_EQ(Screen::Named("Share").size(), 1u);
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
  Pass(6);  // the long table asks for its new day, and a tap at that very moment would be lost
  EXPECT_TRUE(Settle());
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

// Whichever screen is open at that time, the player can go on, and the new week has five new opponents.
TEST_F(PvpTest, TheWeekEndsWithEveryScreenOpen) {
  const std::pair<const char*, std::function<void()>> screens[] = {
      {"opponents", [] {}},
      {"attacks", [&] { Tap("Tabs/Logs"); }},
      {"the first 100", [&] { Tap("Tabs/Top"); }},
      {"leagues", [&] { Tap("Tabs/Rewards"); }},
      {"rules", [&] { Tap("Side/Information"); }},
      {"the team", [&] { Tap("Rows/Match/Victory/Fight"); }},
      {"the question before others come", [&] { Tap("Side/Refresh"); }},
  };
  for (const auto& [name, open] : screens) {
    SCOPED_TRACE(name);
    EnterArena();
    EXPECT_EQ(Screen::Named("Rows/Match").size(), 5);
    open();
    ComeTo(EndOfWeek());
    EXPECT_TRUE(Settle());
    Look(std::string("arena-week-") + name);
    GoHome();
    EXPECT_EQ(problems, std::vector<std::string>());
  }
}

TEST_F(PvpTest, AWeekThatEndsOnTheWayHomeLeavesTheHubAlone) {
  for (const int32_t frames : {0, 2, 4, 8}) {
    SCOPED_TRACE(frames);
    EnterArena();
    Input::Tap(Reach("Bar/HomeButton"));
    for (int32_t i = 0; i < frames; ++i) Step(0.02f);
    ComeTo(EndOfWeek());
    GoHome();
    EXPECT_TRUE(Screen::Named("Rows/Match").empty());
  }
}

TEST_F(PvpTest, AFightThatNeverBeganIsPaidBack) {
  EnterArena();
  const int64_t before = App().GetProfile().GetCurrency(Currency::Stamina);
  Tap("Rows/Match/Victory/Fight");
  Input::Tap(Reach("Costbutton"));
  ASSERT_TRUE(Until([&] { return App().GetProfile().GetCurrency(Currency::Stamina) < before; }));
  CloseAndStartAgain();
  EXPECT_TRUE(Says("An empty arena"));
  Tap("Frame/Collect");
  EXPECT_EQ(App().GetProfile().GetCurrency(Currency::Stamina), before);
  GoHome();
}

TEST_F(PvpTest, ItsScreensSurviveCrossings) {
  Cross({.open = [&] { EnterArena(); },
         .button = "Tabs/Top",
         .action = "GetTop100",
         .refused =
             [&] {
               EXPECT_TRUE(Screen::Named("Rows/Match").empty()) << "the opponents are not the first 100";
               EXPECT_TRUE(Says("Nothing has been changed. Please try again in a moment."));
             }});
  Cross({.open = [&] {
    EnterArena();
    Tap("Rows/Match/Victory/Fight");
  }});
}

// The way back works, and the player can repeat the request.
TEST_F(PvpTest, ARefusedListOfTournamentsIsAskedForAgain) {
  for (const bool viaMenu : {true, false}) {
    SCOPED_TRACE(viaMenu);
    CloseAndStartAgain();
    const auto open = [&] {
      viaMenu ? TapOnRoom("MapTerminalRoom") : PvpHub::Show("");
      EXPECT_TRUE(Settle());
    };
    server.Refuse("GetAllPvPEventData");
    open();
    Tap("Buttons/Cancel");
    EXPECT_EQ(Reads("Nothing is on just now"), viaMenu);
    Tap("Bar/BackButton");
    GoHome();
    open();
    server.Refuse("");
    Tap("Buttons/Ok");
    EXPECT_TRUE(Says(viaMenu ? "The Arena of Dusk" : "Winning streak"));
    GoHome();
  }
}

TEST_F(PvpTest, NobodyPaysForOpponentsWhoDidNotCome) {
  EnterArena();
  const std::string first = Arena().MatchData()->matchList[0]->battleInstance->ID;
  const int64_t before = App().GetProfile().GetCurrency(Currency::Stamina);
  CloseAndStartAgain();  // forgets the list of opponents
  server.Refuse("GetMatchData");
  PvpHub::Show("");
  EXPECT_TRUE(Says("No opponents could be found. Try again in a moment."));
  Tap("Buttons/Cancel");
  server.Refuse("");
  Tap("Side/Refresh");
  ASSERT_EQ(Screen::Named("Rows/Match").size(), 5);
  EXPECT_EQ(Arena().MatchData()->matchList[0]->battleInstance->ID, first);
  EXPECT_EQ(App().GetProfile().GetCurrency(Currency::Stamina), before);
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
  UIHeroProfileHub::Show(App().GetProfile().CharacterManager().OwnedCharacters().front()->ID(), true, false);
  EXPECT_TRUE(Says("Level up")) << "a link can lead from there to the player's own heroes";
  GoHome();
}

// On a Sunday. The tournament ends at the end of that day.
struct MatineeTest : PvpTest {
  MatineeTest() {
    server.RestartAt(1781460000);
    ServeAt(server.Port());
  }
};

TEST_F(MatineeTest, WhoWinsAfterTheLastCurtainIsToldSoOnce) {
  EnterArena("The Matinee");
  Tap("Rows/Match/Victory/Fight");
  Fight();
  ComeTo(Moment::EndOfDay());
  Win();
  ASSERT_TRUE(Until([] { return !Screen::Named("Back/Arena").empty(); }) && Settle());
  Tap("Back/Arena");
  EXPECT_TRUE(Says("The curtain has fallen"));
  Back();
  EXPECT_TRUE(Says("Welcome home")) << "the new day comes next, and nothing else was said";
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
      Back();  // the news of a new level covers the result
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
