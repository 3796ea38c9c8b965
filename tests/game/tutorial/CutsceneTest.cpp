#include "engine/drawing/Graphics.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/Renderer.h"
#include "game/assets/AssetManager.h"
#include "game/battle/TurnBasedCombatCameraIntroState.h"
#include "game/cellar/LocalizationManager.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/common/OstrelApp.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/tutorial/cutscenes/CutsceneUIController.h"
#include "game/tutorial/cutscenes/SceneChange.h"
#include "game/ui/framework/popups/FadeToColorController.h"
#include "game/ui/kit/widgets/TextScrollUIController.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct CutsceneTest : HubTest {
  void Play(const std::string& scene) {
    App().GetCutsceneManager().PlayCutscene(
        scene, [this] { ++ended; }, true, true, 0);
  }
  static int64_t AtTheFire() {
    return std::ranges::count_if(Hub()->GetRoom("HeroesRoom")->Owner().GetAllInTree<SkinnedRenderer>(),
                                 [](const auto& figure) { return figure->Enabled(); });
  }
  static bool IsOver() { return !App().GetCutsceneManager().CurrentCutscene() && IsInHub(); }

  int32_t ended = 0;
};

TEST_F(CutsceneTest, ATapShowsTheWholeLineAndThenTurnsThePage) {
  const auto lightOn = [](int32_t layer) {
    const LightBlock light = Atmosphere::For(layer, Eye());
    return std::tuple(light.sunColor, light.ambientSky);
  };
  const auto before = lightOn(Layers::UI);
  EXPECT_EQ(AtTheFire(), 3);
  Play("scene_setting_out");
  ASSERT_TRUE(Says("Y"));
  Pass(1);
  Input::Tap({640, 120});
  EXPECT_TRUE(Says("You came back.\nMost people only say that they will."));
  ASSERT_TRUE(Until([] { return LabelThatSays("Continue") != nullptr; }));
  Look("cutscene");
  EXPECT_EQ(lightOn(Layers::UI), lightOn(Layers::Default)) << "they stand in another light than the place";
  EXPECT_EQ(AtTheFire(), 1) << "two of them speak";
  for (int32_t taps = 0; !IsOver() && taps < 40; ++taps) {
    Input::Tap({640, 120});
    Pass(0.5f);
  }
  EXPECT_TRUE(Until(IsOver));
  EXPECT_EQ(AtTheFire(), 3);
  EXPECT_EQ(lightOn(Layers::UI), before);
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(GoHome(), 0);
}

TEST_F(CutsceneTest, ItCanBeSkippedAndIsNeverWaitedForInVain) {
  Play("scene_fog_speaks");
  Play("scene_locks_open");
  EXPECT_EQ(ended, 1) << "who asks for another one meanwhile goes on";
  Pass(2);
  Back();
  TapWhatSays(App().GetLocalizationManager().T("tf_android_skip_ok_button"));
  EXPECT_TRUE(Until(IsOver));
  EXPECT_EQ(ended, 2);
  Play("scene_that_nobody_wrote");
  EXPECT_TRUE(Until([this] { return ended == 3 && IsOver(); }));
  Play("scene_locks_open");
  App().GetEventManager().QueueEvent(CutsceneManager::DismissCutsceneEventName);
  Pass(2);
  EXPECT_FALSE(World::FindFirst<CutsceneUIController>()) << "it was over before it could be seen";
  EXPECT_EQ(GoHome(), 0);
}

TEST_F(CutsceneTest, NobodyWaitsForTheFiguresOfASceneThatIsLeft) {
  Play("scene_reeve_receives");
  ASSERT_TRUE(Until([] { return App().GetAssetManager().Downloading(); }));
  server.SetSilent(true);
  App().GetEventManager().QueueEvent(CutsceneManager::DismissCutsceneEventName);
  Pass(0.5f);
  Play("scene_locks_open");
  Pass(0.5f);
  server.SetSilent(false);
  App().Relaunch();
  EXPECT_TRUE(Until([] { return !IsBooted(); }) && Until(IsInHub));
}

TEST_F(CutsceneTest, ALineIsTypedWhereItStays) {
  Play("scene_locks_open");
  ASSERT_TRUE(Says("H"));
  const Ref<Label> line = LabelThatSays("H");
  const auto high = [&] { return line->Owner().ToWorld(Vec3(line->PlaceOf(0), 0)).y; };
  const float before = high();
  Input::Tap({640, 120});
  ASSERT_TRUE(Says("He had the key. One turn, and the day\ngoes down, and something blue comes up."));
  EXPECT_NEAR(high(), before, 0.001f);
}

TEST_F(CutsceneTest, ALineGoesOnInAWindowOfAnotherShape) {
  const auto look = [this] {
    for (const auto& [width, height] :
         {std::pair(720, 1280), {768, 1024}, {900, 1000}, {1680, 720}, {1024, 768}}) {
      Graphics::SetSize(width, height);
      Pass(0.4f);
      EXPECT_EQ(Screen::Flaws(), std::vector<std::string>()) << width << "x" << height;
    }
  };
  Play("scene_locks_open");
  ASSERT_TRUE(Says("He had"));
  look();
  EXPECT_TRUE(Reads("He had the key. One turn, and"));
  EXPECT_TRUE(Says("He had the key. One turn, and the day\ngoes down, and something blue comes up."));
  ASSERT_TRUE(Until([] { return LabelThatSays("Continue") != nullptr; }));
  look();
}

TEST_F(CutsceneTest, TwoTapsAtOnceTurnOnePage) {
  Play("scene_setting_out");
  ASSERT_TRUE(Says("Y"));
  const auto* scene = App().GetCutsceneManager().CurrentCutscene();
  for (int32_t taps = 0; !LabelThatSays("Continue") && taps < 40; ++taps) {
    Input::Tap({640, 120});
    Pass(0.5f);
    ASSERT_EQ(scene->page, 0u);
  }
  const auto screen = World::FindFirst<CutsceneUIController>();
  ASSERT_TRUE(screen);
  screen->OnNextClicked();
  screen->OnNextClicked();
  Pass(0.5f);
  EXPECT_EQ(scene->page, 1u);
  screen->OnSkipContinue();
  EXPECT_TRUE(Until(IsOver));
}

TEST_F(CutsceneTest, EverybodyStaysInThePictureWithAllTheyCarry) {
  const Json::Value scenes = Json::Parser::ParseFile(built + "/Data/data/CutsceneToc.json");
  ASSERT_GT(scenes.Size(), 9);
  for (const Json::Value scene : scenes.Elements()) {
    const bool isArrival = scene.View().starts_with("scene_arrival_");
    App().GetCutsceneManager().PlayCutscene(scene.Text(), {}, true, !isArrival, 0);
    ASSERT_TRUE(Until([] { return Screen::Root().GetInTree<SkinnedRenderer>() != nullptr; }));
    float highest = 0;
    for (int32_t frame = 1; !IsOver() && frame < 1000; ++frame) {
      Pass(0.05f);
      for (const Ref<SkinnedRenderer>& figure : Screen::Root().GetAllInTree<SkinnedRenderer>())
        highest = std::max(highest, figure->WorldBounds().high.y);
      if (frame % 80 == 0) Input::Tap({640, 300});  // so that everybody has time for a gesture
    }
    // The upper edge of the screen is at 1. The boxes around bones are a little larger than the mesh in them.
    EXPECT_LE(highest, 1.1f) << scene.Text();
    ASSERT_TRUE(IsOver()) << scene.Text();
  }
}

TEST_F(CutsceneTest, NobodyStandsBehindHimselfInTheNextSceneEither) {
  const Vec3 overview = Eye();
  Play("scene_setting_out");
  ASSERT_TRUE(Says("Y"));
  World::FindFirst<CutsceneUIController>()->OnSkipContinue();
  Pass(0.1f);
  Play("scene_locks_open");
  ASSERT_TRUE(Says("H"));
  Pass(1);
  EXPECT_EQ(AtTheFire(), 2) << "he speaks again";
  World::FindFirst<CutsceneUIController>()->OnSkipContinue();
  EXPECT_TRUE(Until([&] { return Eye() == overview; })) << "the camera goes back to before both scenes";
}

TEST_F(CutsceneTest, WhoSkipsALineFindsDoneWhatItTells) {
  const Ref<Object> place = Object::Create("Place"), shut = Object::Create("Shut", place),
                    open = Object::Create("Open", place);
  place->SetActive(false);
  SceneChange& change = place->Add<SceneChange>();
  change.scene = "scene_night_returns";
  change.line.assign("scene_night_returns_3");
  change.before = {shut};
  change.after = {open};
  open->SetActive(false);
  place->SetActive(true);
  const auto isOpen = [&] { return open->ActiveSelf() && !shut->ActiveSelf(); };
  for (const char* scene : {"scene_locks_open", "scene_night_returns"}) {
    EXPECT_FALSE(isOpen());
    Play(scene);
    ASSERT_TRUE(Until([] { return LabelThatSays("Continue") != nullptr; }));
    EXPECT_FALSE(isOpen()) << scene;
    World::FindFirst<CutsceneUIController>()->OnSkipContinue();
    ASSERT_TRUE(Until(IsOver));
  }
  EXPECT_TRUE(isOpen());
}

struct SceneAfterBattleTest : FightTest {
  SceneAfterBattleTest() : FightTest("rich", R"({"Won": 7})") {}
};

TEST_F(SceneAfterBattleTest, NobodyStandsBehindHimself) {
  const auto isOn = [] { return App().GetCutsceneManager().CurrentCutscene() != nullptr; };
  const auto visible = [] {
    return std::ranges::count_if(World::FindAll<TacticalPerformer>(),
                                 [](const auto& fighter) { return fighter->IsVisible(); });
  };
  EnterBattle("battle_1_8");
  EXPECT_GE(visible(), 5);
  Win(isOn);
  Pass(0.5f);
  ASSERT_TRUE(isOn());
  EXPECT_EQ(visible(), 0);
  Await("the end of the scene", [&] { return !isOn() && visible() > 0; });
  EXPECT_EQ(visible(), 4) << "the victors come back";
  EXPECT_FALSE(World::FindFirst<CutsceneUIController>()) << "the speakers have not left yet";
}

struct TextBeforeBattleTest : FightTest {
  TextBeforeBattleTest() : FightTest("rich", R"({"Won": 23})") {}
};

TEST_F(TextBeforeBattleTest, TheLastBattleBeginsWithTheLedgerAndFreesTheNight) {
  StartBattle("battle_3_8");
  Await("the arena", [] { return State() == TurnBasedCombatCameraIntroState::StateKey; });
  Step(0.02f);
  EXPECT_TRUE(App().GetFadeToColor()->IsFadedOut()) << "the arena is seen before the text";
  Await("the text", [] { return World::FindFirst<TextScrollUIController>() != nullptr; });
  Pass(7);
  EXPECT_TRUE(Says(App().GetLocalizationManager().T("ledger_first")));
  for (const Ref<Label>& paragraph : Screen::Named("Paragraphs").at(0)->GetAllInTree<Label>()) {
    const std::vector<Rect> lines = paragraph->RectsOf(0, paragraph->Text().size());
    EXPECT_GT(lines.back().w, lines.front().w / 3) << "a word stands alone: " << paragraph->Text();
    EXPECT_NEAR(Screen::PixelOf(paragraph->Owner()).x, 640, 2) << "off the middle: " << paragraph->Text();
  }
  EXPECT_FALSE(App().GetFadeToColor()->IsFadedOut());
  Look("text-before-battle");
  for (int32_t presses = 0; presses < 3; ++presses) Push(PadButton::A);
  Pass(0.5f);
  EXPECT_TRUE(World::FindFirst<TextScrollUIController>()) << "a gamepad's A skips the text unasked";
  Tap("Skip");
  AwaitBattle();
  KeepPicture("battle-after-text");
  EXPECT_TRUE(Screen::Named("Freed").empty());
  Win([] { return App().GetCutsceneManager().CurrentCutscene() != nullptr; });
  ASSERT_TRUE(Says("The night, please.\nWe are asking."));
  EXPECT_TRUE(Screen::Named("Freed").empty()) << "they ask for what is gone";
  EXPECT_EQ(Screen::Named("Pledge").size(), 1u);
  for (int32_t taps = 0; !Reads("There it goes") && taps < 40; ++taps) {
    Input::Tap({640, 120});
    Pass(0.2f);
  }
  EXPECT_EQ(Screen::Named("Freed").size(), 1u) << "nobody sees that it was taken";
  EXPECT_TRUE(Screen::Named("Pledge").empty());
}

}  // namespace
