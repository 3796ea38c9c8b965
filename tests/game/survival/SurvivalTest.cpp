// Plays the long table from the hub, through the real screens.
#include "engine/device/Preferences.h"
#include "engine/services/Outside.h"
#include "game/cellar/Moment.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/survival/SurvivalRewardsManager.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct SurvivalTest : FightTest {
  explicit SurvivalTest(const std::string& changes = "{}") : FightTest("rich", changes) {}

  static SurvivalModeManager& Run() { return App().GetSurvivalModeManager(); }
  static int32_t Hurt() {
    return static_cast<int32_t>(std::ranges::count_if(
        Run().PlayerData.playersCharacterStatusData,
        [](const auto& hero) { return hero.second.Health() < hero.second.MaxHealth(); }));
  }
  void EnterMap() {
    TapOnRoom("SurvivalModeRoom");
    ASSERT_TRUE(Until([] { return !Screen::Named("Info/Fight").empty(); }) && Settle());
  }
  void PickTeam(const std::vector<std::string>& heroes) {
    for (const std::string& hero : heroes) Tap("Heroes/" + hero);
  }
  void PickOthers(const std::vector<std::string>& heroes) {  // replaces two heroes
    for (const char* place : {"Slot1/Card", "Slot2/Card"}) Tap(place);
    PickTeam(heroes);
  }
  void Fight() {
    Tap("FightButton");
    AwaitBattle();
  }
  void ComeBack() {
    ASSERT_TRUE(Until([] { return !Screen::Named("Back/Map").empty(); }) && Settle());
    Tap("Back/Map");
    ASSERT_TRUE(Until([] { return !Screen::Named("Threats").empty(); }) && Settle());
  }
};

TEST_F(SurvivalTest, ADayIsLookedAt) {
  EnterMap();
  EXPECT_EQ(Run().TotalNodes(), 8);
  Look("survival-map");
  Tap("Center/Rewards");
  Look("survival-rewards");
  Tap("Center/Rules");
  Look("survival-rules");
  Tap("Frame/Close");
  GoHome();

  EnterMap();
  const int32_t cleared = std::exchange(Run().NumNodesCleared, Run().TotalNodes());
  Tap("Center/Rewards");
  EXPECT_TRUE(Says("All is quiet"));
  Run().NumNodesCleared = cleared;
  GoHome();

  EnterMap();
  Tap("Info/Fight");
  Look("survival-versus");
  Tap("FightButton");
  EXPECT_TRUE(Says("Nobody is going"));
}

// Includes a victory, a defeat, a change of team, and a fight during which the game is closed.
TEST_F(SurvivalTest, WoundsLastUntilTheDayBeginsAnew) {
  EnterMap();
  Tap("Info/Fight");
  PickTeam({"brannoch", "ashka"});
  Fight();
  Chooser()->ReceiveDamage(1, true);
  Win();
  ASSERT_TRUE(Until([] { return !Screen::Named("Back/Map").empty(); }) && Settle());
  Look("survival-result");
  EXPECT_TRUE(Says("20")) << "the experience is shown, too";
  EXPECT_TRUE(Reads("To the threats"));
  const int32_t cleared = Run().NumNodesCleared;
  ComeBack();
  EXPECT_GT(Hurt(), 0);

  Tap("Info/Fight");
  PickOthers({"pell", "selwyn"});
  Fight();
  Lose();
  ComeBack();
  EXPECT_EQ(Run().NumNodesCleared, cleared);
  Look("survival-wounds");

  Tap("Info/Fight");
  PickOthers({"ivorin", "odrun"});  // the other two may have fallen before the retreat
  const int32_t begun = server.Answered("StartEncounter");
  Fight();
  ASSERT_TRUE(Until([&] { return server.Answered("StartEncounter") > begun; }));
  World::Reset();  // as if the game was killed
  SystemPopups::Clear();
  Preferences::Reload();
  Boot();
  ASSERT_TRUE(Says("They fought on without you") && Settle());
  Look("survival-abandoned");
  EXPECT_EQ(std::ranges::count(Outside::Reports(), "survival_abandoned", &Outside::Report::name), 1);
  Tap("Buttons/Action");
  EnterMap();
  EXPECT_FALSE(Run().ActiveBattleExists);
  EXPECT_GE(Hurt(), 2) << "and nobody is healed by that";

  Tap("Center/Reset");
  Tap("Frame/Ok");
  EXPECT_TRUE(Until([] { return Run().NumResetsMade == 1; }) && Settle());
  EXPECT_EQ(Hurt(), 0);
  EXPECT_EQ(Run().NumNodesCleared, 0);
}

struct LonelyTest : SurvivalTest {
  LonelyTest() : SurvivalTest(R"({"Heroes": 1})") {}
};

TEST_F(LonelyTest, WhoHasLostEverybodyIsToldWhatHelps) {
  EnterMap();
  Tap("Info/Fight");
  PickTeam({"brannoch"});
  Fight();
  FightOnAuto();
  ComeBack();
  const auto told = std::ranges::find(Outside::Reports(), "survival_defeat", &Outside::Report::name);
  ASSERT_NE(told, Outside::Reports().end());
  EXPECT_NE(told->details["data"].Text().find("\"DeadHeroesCount\":1"), std::string::npos);
  Tap("Info/Fight");
  Tap("FightButton");
  EXPECT_TRUE(Reads("begin the day anew"));
  Look("survival-nobody-left");
  Back();
  Back();
  Tap("Center/Reset");
  Tap("Frame/Ok");
  Tap("Info/Fight");
  Fight();
}

TEST_F(SurvivalTest, WhatWasLostCanBeWonAtTheNextTry) {
  EnterMap();
  Tap("Info/Fight");
  PickTeam({"brannoch", "ashka", "pell", "selwyn"});
  Fight();
  Lose();
  ComeBack();
  Tap("Info/Fight");
  Fight();
  PutAway(3600);
  Win();
  ASSERT_TRUE(Until([] { return !Screen::Named("Back/Map").empty(); }));
  EXPECT_EQ(Run().NumNodesCleared, 1) << "it has waited for the player";
}

TEST_F(SurvivalTest, AFightThatIsRefusedCanBeTriedAgain) {
  EnterMap();
  Tap("Info/Fight");
  PickTeam({"brannoch"});
  Run().FlushTeam();  // the server still has him in the team, and must not send him alone
  PickTeam({"ashka"});
  for (const char* action : {"UpdateTeam", "StartBattle"}) {
    server.Refuse(action);
    Tap("FightButton");
    EXPECT_TRUE(Says("Not like this")) << action;
    Back();
  }
  server.Refuse("");
  Fight();
}

TEST_F(SurvivalTest, ItsScreensSurviveCrossings) {
  Cross({.open =
             [&] {
               EnterMap();
               Tap("Center/Reset");
             },
         .button = "Frame/Ok",
         .action = "PerformPaidReset",
         .done = [] { EXPECT_EQ(Run().NumResetsMade, 1); }});
  Cross({.open = [&] { EnterMap(); }, .button = "Info/Fight"});
  std::vector<std::string> coming = {"pell", "ashka"};
  SurvivalModeManager::SurvivalModePlayerData::Team team;
  Cross({.open =
             [&] {
               EnterMap();
               Tap("Info/Fight");
             },
         .change =
             [&] {
               PickTeam({coming.back()});
               coming.pop_back();
               team = Run().PlayerData.LocallyModifiedTeam;
             },
         .kept =
             [&] {
               EnterMap();
               EXPECT_EQ(Run().PlayerData.ServerTeam, team);
               GoHome();
             }});
}

TEST_F(SurvivalTest, ADayThatTurnsOnTheWayHomeLeavesTheHubAlone) {
  for (const int32_t frames : {0, 2, 4, 8}) {
    SCOPED_TRACE(frames);
    EnterMap();
    Tap("Info/Fight");
    Input::Tap(Reach("Bar/HomeButton"));
    for (int32_t i = 0; i < frames; ++i) Step(0.02f);
    ComeTo(Moment::EndOfDay());
    GoHome();
  }
}

TEST_F(SurvivalTest, AVictoryOverMidnightIsNoneOfTheNewDay) {
  EnterMap();
  Tap("Info/Fight");
  PickTeam({"brannoch", "ashka"});
  Fight();
  ComeTo(Moment::EndOfDay());
  Win();
  ASSERT_TRUE(Until([] { return !Screen::Named("Back/Map").empty(); }) && Settle());
  EXPECT_TRUE(Reads("A new day has begun") && !Reads("cleared today") && !Reads("%"));
  Look("survival-yesterday");
  Tap("Back/Map");
  EXPECT_TRUE(Says("0 of 8 threats cleared"));
}

// The player is told only once, even if the server takes long to notice the new day.
TEST_F(SurvivalTest, ANewDayIsToldOnce) {
  EnterMap();
  Tap("Info/Fight");
  const int64_t midnight = Moment::EndOfDay();
  ComeTo(midnight);
  server.SetSilent(true);
  Pass(4);
  server.SetSilent(false);
  EXPECT_TRUE(Says("A new day"));
  EXPECT_TRUE(Settle());
  Look("survival-new-day");
  Tap("Buttons/Action");
  EXPECT_FALSE(Reads("A new day"));
  EXPECT_FALSE(Screen::Named("Threats").empty());
  EXPECT_GT(Run().NextRolloverTime, midnight);
  GoHome();
}

TEST_F(SurvivalTest, WhoWouldFightYesterdaysThreatIsLedToTodays) {
  EnterMap();
  Tap("Info/Fight");
  PickTeam({"brannoch"});
  const int64_t midnight = Moment::EndOfDay();
  server.RestartAt(midnight + 1);
  Tap("FightButton");
  EXPECT_TRUE(Says("A new day") && !Reads("Not like this"));
  Tap("Buttons/Action");
  EXPECT_FALSE(Screen::Named("Threats").empty());
  EXPECT_GT(Run().NextRolloverTime, midnight);
  GoHome();
}

TEST_F(SurvivalTest, AVictoryOfYesterdayWaitsForItsVerdict) {
  EnterMap();
  Tap("Info/Fight");
  PickTeam({"brannoch", "ashka", "pell", "selwyn"});
  Fight();
  TurnTheDay();
  server.Refuse("FinishBattle");
  Win([] { return Reads("The news has not arrived"); });
  server.Refuse("");
  Pass(8);
  Tap("Buttons/Ok");
  EXPECT_TRUE(Says("Victory"));
}

TEST_F(SurvivalTest, AVictoryThatWasLeftBehindCountsBeforeTheDayBeginsAnew) {
  EnterMap();
  Tap("Info/Fight");
  PickTeam({"brannoch", "ashka", "pell", "selwyn"});
  const int64_t gold = App().GetProfile().GetCurrency(Currency::HeroPoints);
  Fight();
  ASSERT_TRUE(Until([this] { return server.Answered("StartEncounter") > 0; }));
  server.LimitFiles(1000);  // as if its disk were full
  Win([] { return Reads("The news has not arrived"); });
  TapWhatSays("Leave");
  ReturnToHub();
  server.LimitFiles(RLIM_INFINITY);
  EnterMap();
  Tap("Center/Reset");
  Tap("Frame/Ok");
  EXPECT_TRUE(Says("The news has arrived") && Settle());
  EXPECT_GT(App().GetProfile().GetCurrency(Currency::HeroPoints), gold);
  EXPECT_EQ(Run().NumResetsMade, 1);
}

TEST_F(SurvivalTest, ATierPaysWhatWasShown) {
  EnterMap();
  const std::vector<Reward> promised = App().GetSurvivalRewardsManager().GetTodaysRewardsForTier(1);
  ASSERT_EQ(promised.size(), 1);
  const int64_t before = App().GetProfile().GetCurrency(Currency::HeroPoints);
  Tap("Info/Fight");
  PickTeam({"brannoch", "ashka", "pell", "selwyn"});
  Fight();
  Win();
  ASSERT_TRUE(Until([] { return !Screen::Named("Back/Map").empty(); }));
  EXPECT_EQ(App().GetProfile().GetCurrency(Currency::HeroPoints) - before, promised[0].Amount);
  EXPECT_EQ(Run().NumNodesCleared, 1);
}

}  // namespace
