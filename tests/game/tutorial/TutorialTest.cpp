// Plays a new player's first hour, doing only what the tutorial points at.
#include <random>

#include "game/battle/hud/CharacterStatusEffect.h"
#include "game/heroes/library/HeroLibraryHub.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/missions/MissionsUC.h"
#include "game/profile/RemoteProfile.h"
#include "game/profile/SuperteamManager.h"
#include "game/store/StoreHub.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "json/Parser.h"
#include "tests/game/tutorial/Fixtures.h"

namespace {

TEST_F(TutorialTest, WhoDoesWhatItPointsAtKnowsTheGame) {
  const auto fights = [] { return State() == TurnBasedCombatState::StateKey; };
  FollowUntil("a first battle", fights);
  AwaitBattle();
  FollowUntil("its end", [] { return Player().HasSeen("FTUEFirstBattleComplete"); });
  FollowUntil("the map", [] { return Player().HasSeen("CampaignFTUE"); });
  FollowUntil("a second battle", fights);
  AwaitBattle();
  FollowUntil("a victory", [] { return Player().HasSeen("FTUE_FirstVictory"); });
  FollowUntil("a new hero", [] { return App().GetProfile().CharacterManager().OwnsCharacter("pell"); });
  FollowUntil("its end", [] { return App().GetFTUEManager().IsFTUEComplete(); });
  EXPECT_EQ(server.Answered("StartPvEBattle"), 1);

  const auto hero = App().GetProfile().CharacterManager().GetCharacterByProtoId("brannoch");
  UIHeroProfileHub::Show(hero->ID(), false, false);
  FollowUntil("the first lesson", [] { return Player().HasSeen("LevelUpFTUE"); });
  Pass(5);
  See("learned");
  LeaveForHub();
  StoreHub::Show("offer_brown");
  Settle();
  EXPECT_FALSE(App().GetUIManager().GetHighlighted()) << "for who has come for another parcel";
  LeaveForHub();
  StoreHub::Show("");
  Pass(3);
  See("market");
  EXPECT_TRUE(World::FindFirst<UIHighlightController>()) << "the first parcel";
}

TEST_F(TutorialTest, NoBlowMissesInTheFirstBattle) {
  FollowUntil("a first battle", [] { return State() == TurnBasedCombatState::StateKey; });
  AwaitBattle();
  CombatantList everybody;
  Model().GetCurrentCombatants(everybody);
  for (const CombatantInstance* hero : everybody) {
    for (const CombatantInstance* enemy : everybody) {
      if (!hero->IsUserTeam() || enemy->IsUserTeam()) continue;
      EXPECT_GE(hero->GetStat(HeroStat::HitChanceMod, true) - enemy->GetStat(HeroStat::Evasion, true), 100)
          << hero->ToString();
      for (const StatusEffectSnapshot& sign : CharacterStatusEffect::Displayed(hero->GetStatusEffectList()))
        EXPECT_NE(sign.Name, "stage_first_steps_name") << "nobody has to ask why";
    }
  }
}

TEST_F(TutorialTest, WhoLooksSomethingUpInTheFirstBattleComesBackToIt) {
  FollowUntil("a first battle", [] { return State() == TurnBasedCombatState::StateKey; });
  AwaitBattle();
  ASSERT_TRUE(Until([] { return App().GetFTUEManager().IsFTUEShowing(); }));
  Back();
  EXPECT_TRUE(Says("If you quit now, this fight counts as lost. Everything before it is kept."));
  Back();
  for (const bool byTheBackKey : {true, false}) {
    FollowUntil("a moment without a lesson", [] {
      const std::vector<Ref<Object>> wheel = Screen::Named("Info Icon");
      return !wheel.empty() && Screen::Obstacle(*wheel.front()).empty();
    });
    Tap("Info Icon");
    if (byTheBackKey) {
      Back();
    } else {
      Tap("WheelPopup/Frame/Close");
    }
    Pass(1);
    ASSERT_FALSE(Screen::Named("Info Icon").empty()) << "the battle has lost its bars";
  }
}

TEST_F(TutorialTest, AFirstBattleHasOneWayOn) {
  for (const bool isWon : {true, false}) {
    FollowUntil("a battle", [] { return State() == TurnBasedCombatState::StateKey; });
    AwaitBattle();
    isWon ? Win() : Lose();
    Await("its result", [] { return World::FindFirst<RewardsV2UIController>() != nullptr; });
    Pass(8);
    Look(isWon ? "victory-first" : "defeat-first");
    Tap(isWon ? "HomeButton" : "Ways/HomeButton");  // the golden button
  }
}

// A player who does everything except what the tutorial asks for.
struct ImpatientTest : TutorialTest, testing::WithParamInterface<uint32_t> {
  void TouchSomething() {
    std::vector<Ref<Object>> places;
    for (const Ref<Button>& button : World::FindAll<Button>()) {
      if (Screen::Obstacle(button->Owner()).empty()) places.push_back(&button->Owner());
    }
    if (places.empty() || _chance() % 5 == 0) {
      Input::Press(Key::Escape);
    } else {
      Input::Tap(Screen::PixelOf(*places[_chance() % places.size()]));
    }
    Pass(0.1f * static_cast<float>(_chance() % 12));
    if (SkyholmUIController::ShowingAndroidQuitDialog()) SkyholmUIController::CancelQuitDialog();
  }

 private:
  std::mt19937 _chance{GetParam()};
};

TEST_P(ImpatientTest, ComesToTheEndAllTheSame) {
  bool isInBattle = false;
  const auto listen = [&] {
    const bool was = std::exchange(isInBattle, State() == TurnBasedCombatState::StateKey);
    if (isInBattle && !was) AwaitBattle();
  };
  for (int32_t touches = 0; touches < 200; ++touches) {
    listen();
    TouchSomething();
  }
  FollowUntil("its end", [&] {
    listen();
    return App().GetFTUEManager().IsFTUEComplete();
  });
}

INSTANTIATE_TEST_SUITE_P(Seeds, ImpatientTest, testing::Values(1u, 2u, 3u));

// Each lesson begins where players meet it. The test follows it to its end by doing what it points at.
struct LessonsTest : TutorialTest {
  explicit LessonsTest(const std::string& seen = "", const std::string& more = "")
      : TutorialTest(R"({"SeenFlags": ["FTUEFirstBattleComplete", "CampaignFTUE", "FTUE_FirstVictory",
            "CharacterUnlockFTUE", "FTUEEnd", "UnlockFourthCharacterFTUE", "FTUE_WentOn", "FTUE_Missions",
            "LevelUpFTUE")" +
                     seen + "]" + more + "}") {}
};

struct HeroLessonsTest : LessonsTest {
  HeroLessonsTest()
      : LessonsTest("", R"(, "HeroLevel": 5, "Currencies": {"HeroPoints": 100000}, "Rewards": [
            {"ID": "material_cloth", "Type": "Material", "Amount": 50, "Rank": 1},
            {"ID": "material_metal", "Type": "Material", "Amount": 50, "Rank": 1},
            {"ID": "material_rune", "Type": "Material", "Amount": 50, "Rank": 1}])") {}
};

TEST_F(HeroLessonsTest, AHerosPageTeachesMovesAndThenGear) {
  const auto hero = App().GetProfile().CharacterManager().GetCharacterByProtoId("brannoch");
  UIHeroProfileHub::Show(hero->ID(), false, false);
  FollowUntil("the moves", [] { return Player().HasSeen("TalentTreeFTUE"); });
  FollowUntil("nothing more to say", [] { return !App().GetPopupManager().IsDisplayingPopup(); });
  Back();
  FollowUntil("the gear", [] { return Player().HasSeen("GearFTUE"); });
  FollowUntil("a piece of gear", [this] { return server.Answered("LevelUpGearPiece") > 0; });
}

TEST_F(HeroLessonsTest, AnotherPlayersHeroTeachesNothing) {
  const auto marlow =
      std::make_shared<RemoteProfile>(App().GetEventManager(), App().GetProfile().Services().design);
  marlow->Load(Json::Parser::Parse(R"({"ProfileData": {"Name": "Marlow"}, "CharacterData": {
      "OwnedCharacters": [{"ID": "m1", "ProtoID": "runa", "Rank": 6, "Level": 52}]}})"),
               "marlow");
  HeroLibraryHub::Show(marlow);
  Tap("View/Heroes/runa");
  EXPECT_FALSE(App().GetUIManager().GetHighlighted());
  GoHome();
  UIHeroProfileHub::Show(App().GetProfile().CharacterManager().GetCharacterByProtoId("brannoch")->ID(), false,
                         false);
  FollowUntil("the moves", [] { return Player().HasSeen("TalentTreeFTUE"); });
}

// The player lacks one bar of metal for the first piece of gear.
struct MissingMetalTest : LessonsTest {
  MissingMetalTest()
      : LessonsTest(R"(, "TalentTreeFTUE")", R"(, "Currencies": {"HeroPoints": 5000, "Tempus": 50},
            "Rewards": [{"ID": "material_metal", "Type": "Material", "Amount": 1, "Rank": 1}])") {}
};

TEST_F(MissingMetalTest, WhoBuysWhatIsMissingIsNotHeldUpByTheLesson) {
  const auto hero = App().GetProfile().CharacterManager().GetCharacterByProtoId("ashka");
  UIHeroProfileHub::Show(hero->ID(), false, false);
  ASSERT_TRUE(Settle());
  Tap("Gear/" + hero->Gear()[0]);
  Tap("Material1/Find");
  Tap("Material/Buy");
  Tap("Frame/Ok");
  Pass(1);
  See("bought");
  EXPECT_FALSE(App().GetUIManager().GetHighlighted()) << "the piece lies in front of what would be lit";
  Tap("GearPopup/Craft");
  EXPECT_EQ(server.Answered("LevelUpGearPiece"), 1);
  Player().TryMarkAsTempSeen("FTUE_PointedAtGear");  // as if this was on another hero's page
  Tap("Gear/" + hero->Gear()[1]);
  Pass(1);
  See("next-piece");
  EXPECT_FALSE(App().GetUIManager().GetHighlighted()) << "there is nothing to make it of";
  Back();
  GoHome();
}

struct NoPagesTest : TutorialTest {
  NoPagesTest()
      : TutorialTest(R"({"SeenFlags": ["FTUEFirstBattleComplete", "CampaignFTUE", "FTUE_FirstVictory",
            "CharacterUnlockFTUE", "FTUEEnd", "UnlockFourthCharacterFTUE", "FTUE_Missions"], "Rewards": []})") {
  }
};

TEST_F(NoPagesTest, WhoHasNothingToReadIsSentToNoBookAndToNoMoveThatIsLocked) {
  UIHeroProfileHub::Show(App().GetProfile().CharacterManager().GetCharacterByProtoId("brannoch")->ID(), false,
                         false);
  Settle();
  EXPECT_FALSE(App().GetUIManager().GetHighlighted());
}

TEST_F(LessonsTest, ALessonLetsGoOfWhatCannotBeTapped) {
  const Ref<Object> door = Screen::Named("Row/Heroes").front();
  const Ref<UIButton> button = door->GetInTree<UIButton>();
  const Vec3 place = door->LocalPosition();
  const std::pair<Action<>, Action<>> states[] = {
      {[&] { door->SetActive(false); }, [&] { door->SetActive(true); }},
      {[&] { button->isClickEnabled = false; }, [&] { button->isClickEnabled = true; }},
      {[&] { door->SetLocalPosition(place - Vec3(2000, 0, 0)); }, [&] { door->SetLocalPosition(place); }}};
  for (const auto& [takeAway, bringBack] : states) {
    UIHighlightController::PointAt(*door, "", UILayerEnums::FTUEHighlightLayer, {});
    Pass(3);
    EXPECT_TRUE(App().GetUIManager().GetHighlighted()) << "it waits for who takes his time";
    for (const bool asks : {true, false}) {
      Back();
      EXPECT_EQ(Reads("Leave the game?"), asks) << "the back key";
    }
    takeAway();
    Pass(3);
    EXPECT_FALSE(App().GetUIManager().GetHighlighted());
    EXPECT_FALSE(World::FindFirst<UIHighlightController>());
    bringBack();
  }
  Tap("Row/Heroes");
  GoHome();
}

TEST_F(LessonsTest, TheBackKeyAsksNothingOfWhoHasFollowed) {
  for (const float seconds : {0.1f, 0.2f, 0.22f, 0.24f, 0.26f, 0.28f}) {
    UIHighlightController::PointAt(*Screen::Named("Row/Heroes").front(), "", UILayerEnums::FTUEHighlightLayer,
                                   {});
    Pass(1);
    Input::Tap(Screen::PixelOf(*Screen::Named("Highlight/Tap").front()));
    Pass(seconds);
    Input::Press(Key::Escape);
    EXPECT_LE(GoHome(), 1) << "after " << seconds;
  }
}

TEST_F(LessonsTest, ALessonWaitsForAnAnswerThatMayUnlockWhatItLights) {
  const Ref<UIButton> button = Screen::Named("Row/Heroes").front()->GetInTree<UIButton>();
  UIHighlightController::PointAt(button->Owner(), "", UILayerEnums::FTUEHighlightLayer, {});
  server.SetSilent(true);
  Player().TryMarkAsSeen("PrestigeFirstTime");
  button->isClickEnabled = false;
  Pass(3);
  EXPECT_TRUE(App().GetUIManager().GetHighlighted());
  server.SetSilent(false);
  button->isClickEnabled = true;
  Tap("Highlight/Tap");
  GoHome();
}

struct FirstMapTest : TutorialTest {
  FirstMapTest() : TutorialTest(R"({"SeenFlags": ["FTUEFirstBattleComplete"]})") {}
};

TEST_F(FirstMapTest, NoSignpostStandsInTheSceneBefore) {
  ASSERT_TRUE(Until([] { return Reads("You came back."); }));
  EXPECT_FALSE(Reads("The notice board"));
  FollowUntil("the ship", [] { return Reads("Tap the ship."); });
  EXPECT_TRUE(Reads("The notice board"));
}

TEST_F(FirstMapTest, ItsLessonWaitsUntilARefusedQuestionIsPutAgain) {
  server.Refuse("GetMapCooldownData");
  FollowUntil("the map", [] { return !Screen::Named("FightButton").empty(); });
  Pass(4);
  server.Refuse("");
  EXPECT_TRUE(Until([] { return App().GetUIManager().GetHighlighted() != nullptr; }));
  FollowUntil("a team", [] { return World::FindFirst<VersusUIHub>() != nullptr; });
}

// The player has the shards of the first victory, and may have won more battles since.
struct FirstShardsTest : TutorialTest, testing::WithParamInterface<int32_t> {
  FirstShardsTest()
      : TutorialTest(R"({"SeenFlags": ["FTUEFirstBattleComplete", "CampaignFTUE", "FTUE_FirstVictory"],
            "Rewards": [{"ID": "shard_pell", "Type": "Shard", "Amount": 10, "Rank": 0}], "Won": )" +
                     std::to_string(GetParam()) + "}") {}
};
INSTANTIATE_TEST_SUITE_P(Victories, FirstShardsTest, testing::Values(1, 4));

TEST_P(FirstShardsTest, WhoIsCalledBeforeABattleIsGreetedAndNotAnnouncedAgain) {
  App().GetFTUEManager().TriggerEvent("StoryMission");  // the player has already looked at the missions
  VersusScreenParams::GenerateParams("battle_1_2").Show();
  Tap("Heroes/pell/Unlock");
  MeetWhoArrives();
  ASSERT_TRUE(Until([] { return World::FindFirst<UIHeroProfileHub>() != nullptr; }) && Settle());
  See("joined");
  EXPECT_TRUE(Reads("Pell"));
  FollowUntil("its end", [] { return App().GetFTUEManager().IsFTUEComplete(); });
  EXPECT_FALSE(Reads("shards to call her"));
  EXPECT_FALSE(Reads("You know the road")) << "it would cover the hero";
  App().GetFTUEManager().TriggerEvent("StoryMission");  // and again, by a link
  LeaveForHub();
  EXPECT_FALSE(Reads("shards to call her"));
  ASSERT_TRUE(Reads("You know the road"));
  Back();
  EXPECT_FALSE(Reads("Leave the game?")) << "the key belongs to the pop-up first";
  Pass(3);
  EXPECT_FALSE(App().GetUIManager().GetHighlighted()) << "everything else can wait";
  EnterBattle("battle_1_2");
  Win();
  ReturnToHub();
  Pass(3);
  EXPECT_FALSE(Reads("Missions pay you")) << "who has been there knows";
}

TEST_P(FirstShardsTest, LinksDoNotKeepTheTutorialFromEnding) {
  ASSERT_TRUE(Until([] { return Reads("shards to call her"); }));
  Input::AddLink("vorsk://skyholm?room=heroes");
  ASSERT_TRUE(Settle());
  Tap("Highlight/Tap");  // on "Unlock"
  Input::AddLink("vorsk://skyholm?room=store");  // while she arrives
  LeaveForHub();
  EXPECT_TRUE(Until([] { return Reads("Pell has come along"); }));
  FollowUntil("the heroes", [] { return World::FindFirst<HeroLibraryHub>() != nullptr; });
  LeaveForHub();
  EXPECT_TRUE(Until([] { return Reads("You know the road"); }));
}

// The game was closed while Pell was arriving. She has joined, so nothing is left to do on the heroes' page.
struct ClosedOverArrivalTest : TutorialTest {
  ClosedOverArrivalTest()
      : TutorialTest(R"({"SeenFlags": ["FTUEFirstBattleComplete", "CampaignFTUE", "FTUE_FirstVictory"],
            "Heroes": 4, "Won": 1})") {}
};

TEST_F(ClosedOverArrivalTest, TheTutorialEndsWithItsFarewellAllTheSame) {
  FollowUntil("the heroes", [] { return World::FindFirst<HeroLibraryHub>() != nullptr; });
  Settle();
  LeaveForHub();
  EXPECT_TRUE(Until([] { return Reads("You know the road"); }));
}

// The player has lost the second battle, and looks at the heroes.
struct NoVictoryTest : TutorialTest {
  NoVictoryTest() : TutorialTest(R"({"SeenFlags": ["FTUEFirstBattleComplete", "CampaignFTUE"]})") {}
};

TEST_F(NoVictoryTest, TheTutorialDoesNotEndBeforeTheFirstVictory) {
  UIHeroProfileHub::Show(App().GetProfile().CharacterManager().GetCharacterByProtoId("ashka")->ID(), false,
                         false);
  Settle();
  LeaveForHub();
  Settle();
  EXPECT_FALSE(App().GetFTUEManager().IsFTUEComplete());
  EXPECT_FALSE(Reads("You know the road"));
}

struct LastLessonsTest : TutorialTest {
  LastLessonsTest()
      : TutorialTest(R"({"SeenFlags": ["FTUEFirstBattleComplete", "CampaignFTUE", "FTUE_FirstVictory",
            "CharacterUnlockFTUE"]})") {}
};

TEST_F(LastLessonsTest, WhoClosesTheGameInALessonMeetsItAgainAndNobodyElseDoes) {
  const auto goOn = [&] {
    EnterBattle("battle_1_1");
    Win();
    ReturnToHub();
  };
  const std::tuple<Action<>, const char*, Action<>> lessons[] = {
      {{}, "You know the road", [&] { Back(); }}, {goOn, "Missions pay you", [&] { Tap("Highlight/Tap"); }}};
  for (const auto& [reach, text, follow] : lessons) {
    reach();
    ASSERT_TRUE(Until([&] { return Reads(text); }));
    CloseAndStartAgain();
    ASSERT_TRUE(Until([&] { return Reads(text); }));
    follow();
    Settle();
    CloseAndStartAgain();
    EXPECT_FALSE(Reads(text));
  }
}

TEST_F(LastLessonsTest, TheFarewellComesBeforeAnyOffer) {
  ASSERT_TRUE(Until([] { return Reads("You know the road"); }));
  StoreHub::Show("");
  for (const char* button : {"Highlight/Tap", "Offer/Buy", "Unwrap/BackButton"}) Tap(button);
  LeaveForHub();
  ASSERT_TRUE(Until([] { return Reads("You know the road"); }));
  EXPECT_FALSE(Reads("Just for you"));
  Back();
  EXPECT_TRUE(Until([] { return Reads("Just for you"); }));
}

struct StoryHeroTest : LessonsTest {
  explicit StoryHeroTest(const std::string& more = "")
      : LessonsTest(R"(, "TalentTreeFTUE", "GearFTUE")", R"(, "Heroes": 4, "Won": 4)" + more) {}

  static std::string IdOf(const std::string& hero) {
    return App().GetProfile().CharacterManager().GetCharacterByProtoId(hero)->ID();
  }
  static SuperteamManager& Teams() { return App().GetProfile().SuperteamManager(); }
  void CallHer() {
    FollowUntil("her shards", [] { return Player().HasSeen("ExtraZelbruntFTUEEnd"); });
    FollowUntil("the way to her", [] { return Reads("She is waiting at home"); });
    LeaveForHub();
    FollowUntil("the hero", [] { return App().GetProfile().CharacterManager().OwnsCharacter("odrun"); });
  }
  // Puts Brannoch in the healer's place. He has the same class as Odrun, so he can make room for her.
  static void SpareTheHealer() { Teams().AddCharacterToSuperteam(0, 3, IdOf("brannoch")); }
};

TEST_F(StoryHeroTest, TheStorysMissionLeadsToAHeroWhoComesAlong) {
  CallHer();
  EXPECT_TRUE(Player().HasSeenAll({"ZelbruntDefeated", "ExtraZelbruntFTUEEnd"}));
  FollowUntil("the hero's page", [] { return World::FindFirst<UIHeroProfileHub>() != nullptr; });
  Pass(1);
  See("joined");
  VersusScreenParams::GenerateParams("battle_1_8").Show();
  Settle();
  EXPECT_FALSE(Reads("Tap this hero to make room")) << "for one whom that battle weakens";
  LeaveForHub();
  SpareTheHealer();
  TapOnRoom("CampaignRoom");
  Tap("FightButton");
  FollowUntil("the team", [] { return Player().HasSeen("ZelbruntSwapEndFTUE"); });
  Pass(1);
  See("team");
  EXPECT_TRUE(Teams().IsCharacterInSuperteam(IdOf("odrun"), 0));
}

TEST_F(StoryHeroTest, WhoWouldMissSomebodyChoosesHimselfWhoMakesRoom) {
  CallHer();
  LeaveForHub();
  VersusScreenParams::GenerateParams("battle_1_5").Show();
  ASSERT_TRUE(Until([] { return Reads("Odrun would come along"); }));
  EXPECT_FALSE(App().GetUIManager().GetHighlighted()) << "the only healer";
  See("choice");
  Tap("Slot3/selwyn");
  EXPECT_FALSE(App().GetUIManager().GetHighlighted()) << "maybe for somebody else";
  Tap("Heroes/odrun");
  EXPECT_TRUE(Teams().IsCharacterInSuperteam(IdOf("odrun"), 0));
}

struct TrainedCompanyTest : StoryHeroTest {
  TrainedCompanyTest() : StoryHeroTest(R"(, "HeroLevel": 5)") {}
};

TEST_F(TrainedCompanyTest, MakesNoRoomForSomebodyWeaker) {
  CallHer();
  LeaveForHub();
  SpareTheHealer();
  VersusScreenParams::GenerateParams("battle_1_5").Show();
  Settle();
  EXPECT_FALSE(App().GetUIManager().GetHighlighted());
}

TEST_F(StoryHeroTest, WhoLeavesMissionsForLaterIsNotSentHomeToHerThen) {
  FollowUntil("her shards", [] { return Player().HasSeen("ExtraZelbruntFTUEEnd"); });
  LeaveForHub();
  FollowUntil("the hero", [] { return App().GetProfile().CharacterManager().OwnsCharacter("odrun"); });
  App().GetEventManager().TriggerEvent(MissionsUC::ShowMissionsEventName, "");
  Settle();
  for (const char* tab : {"Tabs/Story", "Tabs/Achievements"}) {
    Tap(tab);
    while (const Ref<Label> mission = LabelThatSays("Collect")) {
      Input::Tap(Screen::PixelOf(mission->Owner()));
      Settle();
      Tap("CollectButton");
      Pass(4);
      if (LabelThatSays("Tap to go on")) DoWhatIsAsked();
      Settle();
      ASSERT_FALSE(Reads("Odrun has heard of it"));
    }
  }
}

TEST_F(StoryHeroTest, WhoeverDoesNotGoOnIsKeptFromNothing) {
  const FTUEManager& tutorial = App().GetFTUEManager();
  FollowUntil("the missions' door", [&] { return tutorial.IsInFTUEExtra(); });
  EXPECT_TRUE(Reads("antlers"));
  UIHeroProfileHub::Show(App().GetProfile().CharacterManager().GetCharacterByProtoId("brannoch")->ID(), false,
                         false);
  Settle();
  EXPECT_FALSE(Reads("antlers")) << "over a screen that has no missions";
  LeaveForHub();
  EXPECT_TRUE(Reads("antlers"));
  FollowUntil("the missions", [&] { return !tutorial.IsInFTUEExtra(); });
  EXPECT_FALSE(Player().HasSeen("ZelbruntSwapEndFTUE"));
}

// Odrun's shards were in the first parcel.
struct CalledEarlyTest : LessonsTest {
  CalledEarlyTest()
      : LessonsTest(R"(, "TalentTreeFTUE", "GearFTUE")", R"(, "Heroes": 4, "Won": 3,
            "Rewards": [{"ID": "shard_odrun", "Type": "Shard", "Amount": 10, "Rank": 0}])") {}
};

TEST_F(CalledEarlyTest, WhoHasComeAlreadyIsNotAnnounced) {
  Tap("SkyholmV2UI/Heroes");
  Tap("View/Heroes/Unlock");
  MeetWhoArrives();
  Settle();
  EnterBattle("battle_1_4");
  Win();
  ReturnToHub();
  Settle();
  ASSERT_TRUE(Player().HasSeen("ZelbruntDefeated"));
  EXPECT_FALSE(Reads("antlers"));
  LeaveForHub();
  Tap("SkyholmV2UI/Missions");
  Settle();
  EXPECT_FALSE(App().GetUIManager().GetHighlighted());
}

struct HomeLessonTest : LessonsTest {
  explicit HomeLessonTest(const std::string& more = "")
      : LessonsTest(R"(, "ZelbruntDefeated", "FTUE_Parcel")", more) {}
};

TEST_F(HomeLessonTest, ItStaysAtHome) {
  const auto points = [] { return Reads("antlers"); };
  ASSERT_TRUE(Until(points));
  StoreHub::Show("");
  Settle();
  EXPECT_FALSE(points()) << "it lies over the market";
  ImportantFTUEUIController::Show("A parcel", PivotPoint::Center, UILayerEnums::BloopLayer, false);
  Back();
  ASSERT_TRUE(Until(points)) << "the back key leads home";
  Tap("Highlight/Tap");
  EXPECT_TRUE(Says("Something to do every day"));
}

TEST_F(HomeLessonTest, ItStaysAtHomeAlsoWhenAPopupLiesOverIt) {
  const auto points = [] { return Reads("antlers"); };
  ASSERT_TRUE(Until(points));
  Helpers::QueueBasicPopup("News", "They come first.");
  Pass(0.1f);
  Input::AddLink("vorsk://skyholm?room=heroes");
  Settle();
  Back();
  Input::AddLink("vorsk://skyholm?room=store");
  ASSERT_TRUE(Until([] { return World::FindFirst<StoreHub>() != nullptr; }) && Settle());
  EXPECT_FALSE(points()) << "it lies over the market";
}

struct TwoLessonsTest : HomeLessonTest {
  TwoLessonsTest() : HomeLessonTest(R"(, "Level": 7)") {}  // alliances are explained at this level
};

TEST_F(TwoLessonsTest, OneComesAfterTheOther) {
  const auto lights = [](const char* name) {
    const std::vector<Ref<UIHighlightController>> overlays = World::FindAll<UIHighlightController>();
    return overlays.size() == 1 && overlays.front()->Marker()->highlightName == name;
  };
  ASSERT_TRUE(Until([&] { return lights("HubAlliance"); }));
  Tap("Highlight/Tap");
  CloseAndStartAgain();
  EXPECT_TRUE(Until([&] { return lights("HubMissions"); }));
}

// One victory before the level at which alliances are explained.
struct AllianceLessonTest : LessonsTest {
  AllianceLessonTest()
      : LessonsTest(R"(, "TalentTreeFTUE", "GearFTUE", "ZelbruntDefeated", "ExtraZelbruntFTUEEnd",
            "ZelbruntUnlocked", "ZelbruntSwapEndFTUE")",
                    R"(, "Level": 5, "Rewards": [{"Type": "XP", "Amount": 205}])") {}
};

TEST_F(AllianceLessonTest, WaitsForWhoGoesToHisHeroesFirst) {
  EnterBattle("battle_1_1");
  Win();
  Await("the new level", [] { return Reads("A new level"); });
  Pass(6);
  Back();
  Input::Tap(Reach("Heroes"));
  const auto isThere = [] { return World::FindFirst<HeroLibraryHub>() != nullptr; };
  ASSERT_TRUE(Until(isThere, 0.1f)) << "in the long frames of a slow machine";
  Step(0.1f);
  Step(0.1f);
  EXPECT_FALSE(Reads("form alliances"));
  LeaveForHub();
  EXPECT_TRUE(Until([] { return Reads("form alliances"); }));
}

// One victory before a level that opens something, while a lesson waits at home.
struct NewRoomTest : LessonsTest, testing::WithParamInterface<std::pair<const char*, const char*>> {
  NewRoomTest()
      : LessonsTest(R"(, "TalentTreeFTUE", "GearFTUE", "AllianceSocialFTUE")",
                    R"(, "Heroes": 4, "Won": 3, )" + std::string(GetParam().first)) {}
};

TEST_P(NewRoomTest, IsSeenBeforeTheNextLesson) {
  LeaveForHub();
  EnterBattle("battle_1_4");
  Win();
  Await("the new level", [] { return Reads("A new level"); });
  TapWhatSays("Have a look");
  ASSERT_TRUE(Until(IsInHub) && Settle());
  Pass(2);
  EXPECT_FALSE(App().GetUIManager().GetHighlighted() || App().GetPopupManager().IsDisplayingPopup());
  Tap("SkyholmV2UI/Heroes");
  LeaveForHub();
  EXPECT_TRUE(Until([] { return Reads(GetParam().second); }));
}

INSTANTIATE_TEST_SUITE_P(
    Levels, NewRoomTest,
    testing::Values(std::pair(R"("Rewards": [{"Type": "XP", "Amount": 58}])", "antlers"),
                    std::pair(R"("Level": 8, "Rewards": [{"Type": "XP", "Amount": 290}])",
                              "The long table is free")));

struct FirstBossTest : LessonsTest {
  explicit FirstBossTest(int32_t won = 6)
      : LessonsTest(R"(, "TalentTreeFTUE", "GearFTUE", "ExtraZelbruntFTUEEnd", "ZelbruntUnlocked",
            "ZelbruntSwapEndFTUE")",
                    R"(, "Won": )" + std::to_string(won)) {}
};

TEST_F(FirstBossTest, TheRoadsEndIsPointedAtWhenItOpens) {
  Settle();
  TapOnRoom("CampaignRoom");
  Settle();
  EnterBattle("battle_1_7");
  Win();
  FollowUntil("the first boss", [] { return Reads("Bramble holds the end of this road"); });
  EXPECT_FALSE(App().GetUIManager().GetHighlighted()) << "the map still shows what was won";
  Pass(2);
  See("boss");
  Tap("FightButton");
  EXPECT_TRUE(Until([] { return World::FindFirst<VersusUIHub>() != nullptr; }));
}

struct OpenBossTest : FirstBossTest {
  OpenBossTest() : FirstBossTest(7) {}
};

TEST_F(OpenBossTest, IsPointedAtForWhoHasComeHomeFirst) {
  Settle();
  TapOnRoom("CampaignRoom");
  EXPECT_TRUE(Until([] { return Reads("Bramble holds the end of this road"); }));
  EXPECT_FALSE(App().GetUIManager().GetHighlighted()) << "its panel is open already";
  See("boss-known");
  HeroLibraryHub::Show();
  Settle();
  Back();
  Tap("FightButton");  // the map has been made again, and must not hold the player up
  EXPECT_TRUE(Until([] { return World::FindFirst<VersusUIHub>() != nullptr; }));
}

// The player closes the game whenever something is first pointed at, and goes home after each victory.
struct RestlessTest : TutorialTest {
  RestlessTest() : TutorialTest(R"({"SeenFlags": ["FTUEFirstBattleComplete"]})") {}
};

TEST_F(RestlessTest, EachLessonComesAgain) {
  std::set<std::string> met;
  int32_t waits = 0;
  FollowUntil("Odrun", [&] {
    if (State() == TurnBasedCombatState::StateKey) {
      AwaitBattle();
      Win();
      ReturnToHub();
    }
    const Ref<UIHighlight> lit = App().GetUIManager().GetHighlighted();
    if (lit && met.insert(lit->highlightName).second) CloseAndStartAgain();
    if (!lit && !App().GetPopupManager().IsDisplayingPopup() && ++waits % 40 == 0) {
      if (const auto fight = Screen::Named("FightButton"); !fight.empty()) {
        Input::Tap(Screen::PixelOf(*fight.front()));  // this may also hit a highlight that has just appeared
      } else {
        IsInHub() ? TapOnRoom("CampaignRoom") : Back();  // leaves a screen with nothing more to show
      }
    }
    return App().GetProfile().CharacterManager().OwnsCharacter("odrun");
  });
  EXPECT_GT(met.size(), 7);
}

struct SilentServerTest : TutorialTest {};

TEST_F(SilentServerTest, AServerThatIsSilentForSecondsHoldsNobodyUp) {
  _serverStutters = true;
  FollowUntil("its end", [&] {
    if (State() == TurnBasedCombatState::StateKey && !Chooser()) {
      server.SetSilent(false);
      AwaitBattle();
    }
    return App().GetFTUEManager().IsFTUEComplete();
  });
  server.SetSilent(false);
  EXPECT_TRUE(Settle());
}

// A player who left in the middle of the tutorial. The parameter is what the server has stored about it.
struct ReturningTest : TutorialTest, testing::WithParamInterface<const char*> {
  ReturningTest()
      : TutorialTest(R"({"SeenFlags": ["FTUEFirstBattleComplete")" + std::string(GetParam()) + "]}") {}
};

TEST_P(ReturningTest, WhoComesBackGoesOnToTheEnd) {
  int32_t waits = 0;
  FollowUntil("its end", [&] {
    if (++waits % 400 == 0) Back();  // leaves a screen with nothing more to show
    if (State() == TurnBasedCombatState::StateKey && !Chooser()) AwaitBattle();
    return App().GetFTUEManager().IsFTUEComplete();
  });
}

INSTANTIATE_TEST_SUITE_P(Places, ReturningTest,
                         testing::Values("", R"(, "CampaignFTUE")",
                                         R"(, "CampaignFTUE", "FTUE_FirstVictory")",
                                         R"(, "CampaignFTUE", "FTUE_FirstVictory", "CharacterUnlockFTUE")"));

}  // namespace
