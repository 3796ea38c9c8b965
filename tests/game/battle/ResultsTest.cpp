#include "engine/drawing/Renderer.h"
#include "game/arena/PVPRewardScreenHub.h"
#include "game/arena/PvPNodeManager.h"
#include "game/battle/results/PlayerLevelUpPopupHub.h"
#include "game/battle/results/WaysOut.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapNodeItem.h"
#include "game/campaign/results/DefeatScreenHub.h"
#include "game/campaign/results/VictoryScreenHub.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/data/records/MapPrototype.h"
#include "game/heroes/library/HeroLibraryHub.h"
#include "game/profile/SuperteamManager.h"
#include "game/teams/VersusUIHub.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct ResultsTest : FightTest {
  using FightTest::FightTest;

  template <class Screen>
  void AwaitScreen() {
    Await("the result's screen", [] { return World::FindFirst<Screen>() != nullptr; });
    Pass(6);
    Settle();
  }
  void WinOnScreen(const std::string& battle) {
    EnterBattle(battle);
    Win();
    AwaitScreen<VictoryScreenHub>();
  }
  void TapHome() {
    Input::Tap(Reach("HomeButton"));
    ASSERT_TRUE(Until([] { return Hub() && Hud(); }));
    const FadeToColorController& cover = *App().GetFadeToColor();
    EXPECT_FALSE(cover.IsFadedOut() || cover.IsFading()) << "home begins in the dark";
  }
  void AwaitRoom(const std::string& name) {
    Await("the room", [&] { return Hub() && IsInRoom() && Hub()->GetActiveRoom()->roomName == name; });
  }
};

TEST_F(ResultsTest, AVictoryIsCelebratedAndLeadsOn) {
  EnterBattle("battle_1_1");
  Win();
  Await("the victory", [] { return World::FindFirst<VictoryScreenHub>() != nullptr; });
  Pass(1.5f);
  KeepPicture("victory-stars");
  Pass(6);
  Look("victory");

  const Vec2 next = Reach("NextButton");
  Input::Tap(next);
  Pass(0.05f);
  Input::Tap(next);
  ASSERT_TRUE(Until([] { return World::FindFirst<VersusUIHub>() != nullptr; }));
  Settle();
  Back();
  ASSERT_TRUE(Until([] { return World::FindFirst<VictoryScreenHub>() != nullptr; }));
  Pass(1);
  Look("victory-woken");
  EXPECT_EQ(Screen::Named("Title/Back").front()->Get<Widget>()->FinalAlpha(), 1);

  Tap("Map");
  AwaitRoom("MapRoom");
  Look("map-after-victory");
  GoHome();
}

TEST_F(ResultsTest, TheWayOverTheMapLeadsBackToOneHub) {
  TapOnRoom("CampaignRoom");
  Settle();
  Tap("FightButton");
  Settle();
  Tap("Costbutton");
  AwaitBattle();
  Win();
  AwaitScreen<VictoryScreenHub>();
  Tap("Heroes");
  AwaitScreen<HeroLibraryHub>();
  GoHome();
}

TEST_F(ResultsTest, TheMapLeadsHomeOnASlowMachineToo) {
  WinOnScreen("battle_1_1");
  Input::Tap(Reach("Map"));
  const auto isThere = [] { return Hub() && IsInRoom(); };
  ASSERT_TRUE(Until(isThere, 0.1f)) << "in long frames";
  GoHome();
}

TEST_F(ResultsTest, ADefeatComfortsAndLetsTryAgain) {
  EnterBattle("battle_1_1");
  Lose();
  AwaitScreen<DefeatScreenHub>();
  Look("defeat");
  EXPECT_TRUE(Reads("Mind the classes"));
  Tap("ReplayButton");
  ASSERT_TRUE(Until([] { return World::FindFirst<VersusUIHub>() != nullptr; }));
  Tap("Costbutton");
  AwaitBattle();
  Lose();
  AwaitScreen<DefeatScreenHub>();
  Input::Tap(Reach("Train"));
  bool showsHome = false;
  Await("the heroes", [&] {
    showsHome |= Reads("The company") && App().GetFullscreenFadeToColor()->FadeOverlay->Alpha() < 1;
    return World::FindFirst<HeroLibraryHub>() != nullptr;
  });
  EXPECT_FALSE(showsHome) << "home flashes up on the way";
  Settle();
  GoHome();
  EXPECT_TRUE(Reads("The company"));
}

TEST_F(ResultsTest, ANewLevelIsCelebratedOverTheVictoryOnce) {
  EnterBattle("battle_1_1");
  Win();
  App().GetProfile().LevelUp = true;
  Await("the new level", [] { return World::FindFirst<PlayerLevelUpPopupHub>() != nullptr; });
  Pass(6);
  Look("victory-level");
  Back();
  Await("the victory again", [] { return World::FindFirst<VictoryScreenHub>() != nullptr; });
  Pass(2);
  Settle();
  EXPECT_FALSE(World::FindFirst<PlayerLevelUpPopupHub>());
  TapHome();
  Await("the hub", IsInHub);
}

TEST_F(ResultsTest, ANewLevelIsCelebratedBeforeThePlayerGoesOn) {
  EnterBattle("battle_1_1");
  Win();
  for (const char* wayOn : {"Map", "NextButton"}) {
    App().GetProfile().LevelUp = true;
    Tap(wayOn);  // at once
    EXPECT_TRUE(World::FindFirst<PlayerLevelUpPopupHub>()) << wayOn;
    Pass(6);
    Back();
    Settle();
  }
  Tap("NextButton");
  EXPECT_TRUE(World::FindFirst<VersusUIHub>());
}

TEST_F(ResultsTest, TheHeroesWaitForAVictorysScene) {
  WinOnScreen("battle_1_1");
  WaysOut::ToHeroes("scene_setting_out", false);
  const CutsceneManager& scenes = App().GetCutsceneManager();
  Await("the scene", [&] { return scenes.CurrentCutscene() != nullptr; });
  EXPECT_FALSE(World::FindFirst<HeroLibraryHub>());
  for (; scenes.CurrentCutscene(); Pass(0.4f)) Input::Tap({640, 120});
  AwaitScreen<HeroLibraryHub>();
  GoHome();
  EXPECT_FALSE(scenes.CurrentCutscene());
}

struct FirstShardsWonTest : ResultsTest {
  FirstShardsWonTest() : ResultsTest("new") {}
};

TEST_F(FirstShardsWonTest, WhoIsCalledBetweenTwoBattlesIsGreetedThere) {
  WinOnScreen("battle_1_1");
  Tap("NextButton");
  Tap("Heroes/pell/Unlock");
  Pass(3);
  KeepPicture("versus-arrival");
  MeetWhoArrives();
  EXPECT_TRUE(Until([] { return Reads("Pell has joined you"); }));
  Look("versus-joined");
  Tap("Heroes/pell");
  EXPECT_FALSE(Screen::Named("Slot4/pell").empty());
}

struct AnotherChapterTest : ResultsTest {
  AnotherChapterTest() : ResultsTest("ready", R"({"Won": 9})") {}
};

TEST_F(AnotherChapterTest, TheWayBackLeadsToTheBattlesOwnMap) {
  TapOnRoom("CampaignRoom");
  AwaitRoom("MapRoom");
  const auto map = [] { return World::FindFirst<MapManager>(); };
  EXPECT_EQ(map()->CurrentMap()->ProtoID, "proto_map_campaign1_chapter2_normal");
  GoHome();
  WinOnScreen("battle_1_2");
  Tap("Map");
  AwaitRoom("MapRoom");
  Settle();
  EXPECT_EQ(map()->CurrentMap()->ProtoID, "proto_map_campaign1_chapter1_normal");
  EXPECT_EQ(map()->SelectedNode() ? map()->SelectedNode()->NodeId() : "", "node2");
}

TEST_F(AnotherChapterTest, ADefeatTellsTheRuleThatHelpedTheEnemiesAndTriesAgainWithoutAuto) {
  EnterBattle("battle_1_5");
  Lose();
  AwaitScreen<DefeatScreenHub>();
  EXPECT_TRUE(Reads("Mind the classes")) << "nobody has met the thief yet";
  const auto loseToThief = [&] {
    Win([] { return Model().EncounterDefenders().size() == 2; });
    Lose();
    AwaitScreen<DefeatScreenHub>();
    EXPECT_TRUE(Reads("Take aim yourself"));
  };
  const auto fightAgain = [&] {
    Tap("ReplayButton");
    Tap("Costbutton");
    AwaitBattle();
  };
  fightAgain();
  loseToThief();
  EXPECT_TRUE(Reads("steals every blow at the others. Auto does not see that.")) << "it was off";

  fightAgain();
  Tap("Auto Button");
  loseToThief();
  const char* told = "steals every blow at the others. Auto does not see that, so it is off now.";
  EXPECT_TRUE(Reads(told));
  Look("defeat-rule");
  Tap("ReplayButton");
  Back();
  EXPECT_TRUE(Until([&] { return Reads(told); })) << "it still is";
  fightAgain();
  EXPECT_FALSE(Model().CachedTrackingAIState);
}

struct ChapterEndTest : ResultsTest {
  ChapterEndTest() : ResultsTest("ready", R"({"Won": 7})") {}
};

TEST_F(ChapterEndTest, TheLastBattleOfAChapterLeadsToTheNext) {
  WinOnScreen("battle_1_8");
  Look("victory-chapter");
  Tap("NextChapterButton");
  AwaitRoom("MapRoom");
  EXPECT_EQ(World::FindFirst<MapManager>()->CurrentMap()->ProtoID, "proto_map_campaign1_chapter2_normal");
  Look("map-next-chapter");
}

struct StoryEndTest : ResultsTest {
  StoryEndTest() : ResultsTest("rich", R"({"Won": 23, "Rank": 5, "HeroLevel": 40})") {}
};

TEST_F(StoryEndTest, TheEveningComesHomeAndTheHighRoadBeginsAtTheFirstCart) {
  WinOnScreen("battle_3_8");
  Input::Tap(Reach("HeroicButton"));
  const CutsceneManager& scenes = App().GetCutsceneManager();
  ASSERT_TRUE(Until([&] { return scenes.CurrentCutscene() != nullptr; }));
  EXPECT_TRUE(Says("The sun is going down.\nSlowly. It is out of practice."));
  EXPECT_TRUE(Hub());
  EXPECT_FALSE(Screen::Named("Sun/Evening").empty());
  for (; scenes.CurrentCutscene(); Pass(0.1f)) Input::Tap({640, 120});
  AwaitRoom("MapRoom");
  EXPECT_EQ(World::FindFirst<MapManager>()->CurrentMap()->ProtoID, "proto_map_campaign1_chapter1_heroic");
  GoHome();
  TapOnRoom("CampaignRoom");
  AwaitRoom("MapRoom");
  EXPECT_FALSE(scenes.CurrentCutscene());
  EXPECT_EQ(World::FindFirst<MapManager>()->CurrentMap()->ProtoID, "proto_map_campaign1_chapter1_heroic");
  CloseAndStartAgain();
  EXPECT_FALSE(App().GetCutsceneManager().CurrentCutscene());
  EXPECT_FALSE(Screen::Named("Sun/Evening").empty()) << "it was only a minute";
}

TEST_F(StoryEndTest, TheEveningDoesNotBeginInTheDark) {
  WinOnScreen("battle_3_8");
  TapHome();
  EXPECT_TRUE(Says("The sun is going down.\nSlowly. It is out of practice."));
}

TEST_F(StoryEndTest, TheEveningComesBeforeTheHeroesOfANewLevel) {
  WinOnScreen("battle_3_8");
  WaysOut::ToHeroes();
  EXPECT_TRUE(Says("The sun is going down.\nSlowly. It is out of practice."));
}

TEST_F(StoryEndTest, TheEveningWaitsForWhoClosesTheGameBefore) {
  const auto isOn = [] { return App().GetCutsceneManager().CurrentCutscene() != nullptr; };
  WinOnScreen("battle_3_8");
  for (const char* closed : {"over the victory", "over the scene"}) {
    SCOPED_TRACE(closed);
    CloseAndStartAgain();
    ASSERT_TRUE(Until(isOn));
    EXPECT_TRUE(Says("The sun is going down.\nSlowly. It is out of practice."));
    EXPECT_FALSE(Reads("The lucky wheel")) << "the evening belongs to who speaks";
    KeepPicture("evening");
  }
  for (; isOn(); Pass(0.1f)) Input::Tap({640, 120});
  GoHome();
  EXPECT_TRUE(Reads("The lucky wheel"));
  for (const auto& body : World::FindAll<SkinnedRenderer>())
    EXPECT_TRUE(body->Enabled()) << body->Owner().Path() << " has spoken, and is not back at home";
  TapOnRoom("CampaignRoom");
  AwaitRoom("MapRoom");
  EXPECT_EQ(World::FindFirst<MapManager>()->CurrentMap()->ProtoID, "proto_map_campaign1_chapter1_heroic")
      << "tomorrow we take the high road";
  const auto isNormal = [] {
    return !World::FindFirst<MapManager>()->CurrentMap()->ProtoID.ends_with("_heroic");
  };
  Settle();
  Tap("NormalButton");
  EXPECT_TRUE(Until(isNormal));
  GoHome();
  TapOnRoom("CampaignRoom");
  AwaitRoom("MapRoom");
  EXPECT_TRUE(isNormal()) << "he would rather not";
  GoHome();
  CloseAndStartAgain();
  EXPECT_FALSE(isOn());
}

struct SearchAgainTest : ResultsTest {
  SearchAgainTest() : ResultsTest("rich") {}

  void Search(const std::string& place) {
    EXPECT_TRUE(Outposts().FindPvPTarget("proto_campaign_" + place, "proto_map_" + place, "1", true));
    Settle();
  }
};

TEST_F(SearchAgainTest, AnOpponentWhoIsFoundFromTheResultIsFoughtAtOnce) {
  Profile& player = App().GetProfile();
  Search("arena");
  player.SuperteamManager().UpdateLocalCopy();
  ASSERT_TRUE(Outposts().StartPvPBattle(Outposts().CurrentBattleInstance->ID, 0));
  AwaitBattle();
  Win();
  AwaitScreen<PVPRewardScreenHub>();
  EXPECT_TRUE(player.PvPNodeManager().FindNode("proto_campaign_arena", "proto_map_arena", "1"));
  Search("matinee");
  AwaitBattle();
}

}  // namespace
