#include "game/system/loading/LoadingScreenHub.h"

#include <set>

#include "engine/drawing/Texture.h"
#include "game/app/phases/PhaseStall.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/LocalizationManager.h"
#include "game/hub/screen/SkyholmUIController.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/widgets/SpinnerV3.h"
#include "json/Parser.h"
#include "tests/game/app/BootFixture.h"

namespace {

// A state with its own scene, which records what happens around it.
class TerraceState final : public OstrelGameState, public IEventListener {
 public:
  std::string Name() const override { return "Terrace"; }
  std::string SceneID() const override { return scene; }
  void OnStateEntered(const std::any&) override { said.push_back("entered " + Scene::OpenName()); }
  void OnStateExited() override {}
  bool HandleEvent(const IEvent& event) override {
    said.push_back(event.GetName());
    return false;
  }

  std::string scene = "ArenaTerrace";
  std::vector<std::string> said;
};

class LoadingScreenTest : public ServedBootTest {
 protected:
  LoadingScreenTest() {
    Boot();
    EXPECT_TRUE(Until(IsInHub));
    App().GetGameStateManager().RegisterGameState(&terrace);
  }
  ~LoadingScreenTest() override { World::Reset(); }  // while `terrace` still exists

  static Ref<LoadingScreenHub> Screen() { return World::FindFirst<LoadingScreenHub>(); }
  static bool IsInHub() {
    return SkyholmUIController::GetActive() && !App().IsBusyConnecting() &&
           !App().GetUIManager().QueueIsBusy();
  }
  static bool IsPlaying() { return App().GetGameStateManager().GetCurrentState() && !Screen(); }
  // Switches to a state, and returns the name of the place on the loading screen.
  std::string Go(const std::string& state) {
    App().SwitchToState(state);
    EXPECT_TRUE(Until([] { return Screen() != nullptr; }));
    return Screen()->leftTexts.at(1)->Text();
  }

  TerraceState terrace;
};

TEST_F(LoadingScreenTest, FromTheHubToAnotherSceneAndBack) {
  for (const char* event : {"LoadingPopupClosed", "SceneStopped", "LoadingScreenLoadingComplete",
                            "LoadingPopupOpened", "ScenePlaying"}) {
    App().GetEventManager().AddListener(&terrace, event);
  }
  const Ref<Phase> oldPlay = App().GetActivePhase();
  const Ref<Camera> hubCamera = Camera::Main();
  const std::string account = App().GetNetworkManager().AccountID();

  EXPECT_EQ(Go("Terrace"), "The Skyholm");
  EXPECT_EQ(Scene::OpenName(), "SkyholmV5_Scene") << "nothing goes before it is covered";
  EXPECT_NE(Screen()->statusLabel->Text(), "");
  EXPECT_FALSE(Screen()->rightTexts.at(1)->Owner().Active());
  Input::Press(Key::Escape);
  Frames(2, 0.001f);
  ASSERT_TRUE(Screen()) << "there is no way back";
  ASSERT_TRUE(Until([this] { return terrace.said.back() == "ScenePlaying"; }));
  EXPECT_EQ(terrace.said,
            std::vector<std::string>({"LoadingPopupClosed", "SceneStopped", "LoadingScreenLoadingComplete",
                                      "entered ArenaTerrace", "LoadingPopupOpened", "ScenePlaying"}));
  EXPECT_FALSE(oldPlay || hubCamera || Screen() || SkyholmUIController::GetActive());
  EXPECT_TRUE(App().IsInDeepestPhase());

  ASSERT_TRUE(Until([] { return Preferences::Has("LoadingPopupKey_Skyholm"); }))
      << "the next picture has come";
  EXPECT_EQ(Go("SkyholmState"), "The Low Terraces");
  ASSERT_TRUE(Until([] { return IsPlaying() && IsInHub(); }));
  EXPECT_EQ(App().CurrentSceneID(), "SkyholmV5_Scene");
  EXPECT_TRUE(Until([] { return !App().GetFadeToColor()->IsFadedOut(); }));
  EXPECT_EQ(App().GetNetworkManager().AccountID(), account);
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(LoadingScreenTest, ItShowsItsPictureAndWholePercents) {
  Go("Terrace");
  EXPECT_TRUE(Screen()->background->MainTexture()) << "from the beginning";
  ASSERT_TRUE(Until([] { return Scene::OpenName() == "EmptyScene"; }, 0.001f));
  EXPECT_EQ(Screen()->loadingLabel->Text(), "") << "its own picture and music do not count";
  EXPECT_EQ(Screen()->spinner->Colors.at(1).Text(), "#F7EBD3FF");
  const std::pair<float, const char*> cases[] = {{0.009f, ""}, {0.01001f, "1%"}, {0.999f, "99%"}};
  for (const auto& [progress, text] : cases) {
    App().GetEventManager().TriggerEvent(LoadingScreenUC::ChangeLoadingProgressValue, progress);
    Screen()->OnFrame();
    EXPECT_EQ(Screen()->loadingLabel->Text(), text);
  }
}

TEST_F(LoadingScreenTest, ASecondChangeBehindItEndsInTheRightScene) {
  Go("Terrace");
  const Ref<LoadingScreenHub> first = Screen();
  ASSERT_TRUE(Until([] { return App().PhaseUpdateString() == "Preloading assets..."; }));
  App().SwitchToState("EmptyState");
  Frames(2, 0.001f);
  EXPECT_EQ(World::FindAll<LoadingScreenHub>(), std::vector{first});
  ASSERT_TRUE(Until(IsPlaying));
  EXPECT_EQ(Scene::OpenName(), "EmptyScene");
  EXPECT_EQ(terrace.said, std::vector<std::string>());

  Go("Terrace");
  App().GetUIManager().Show("achievements.ui");
  App().GetUIManager().GoBackBy(1);  // closes the loading screen
  ASSERT_TRUE(Until([this] { return !terrace.said.empty(); }));
  Go("SkyholmState");
  ASSERT_TRUE(Until(IsPlaying));

  terrace.scene = "Nowhere";
  Go("Terrace");
  EXPECT_TRUE(Until([this] { return terrace.said.size() > 1; })) << "it loads for ever";
}

TEST_F(LoadingScreenTest, NoTroubleIsSweptAwayOrHiddenByIt) {
  App().HandleLoadingError("before");
  Frames(3);
  Go("Terrace");
  ASSERT_TRUE(Until([] { return Scene::OpenName() == "EmptyScene"; }));
  App().PushPhase(std::make_unique<PhaseStall>());
  App().AssetSystemPanic("the scene did not come");
  EXPECT_TRUE(Until([] { return LabelThatSays("Something is missing") != nullptr; }));
  EXPECT_EQ(PopupTitles(), std::vector<std::string>({"No connection", "Something is missing"}));
  ASSERT_TRUE(Screen());
  TapWhatSays("Restart");
  EXPECT_FALSE(Screen());
  EXPECT_TRUE(Until([] { return IsBooted() && IsInHub(); }));
}

TEST_F(LoadingScreenTest, EveryScreenHasItsPictureAndItsTexts) {
  const Json::Value all = Json::Parser::ParseFile(built + "/Data/data/LoadingScreens.json");
  std::set<std::string> ids;
  for (const Json::Value screen : all["Screens"].Elements()) {
    ids.insert(screen["ID"].Text());
    EXPECT_TRUE(App().GetAssetManager().AssetExistsInBundle(screen["ImageAssetName"].Text()));
    for (const auto& [key, id] : screen.Members()) {
      if (key.find("Text") == key.npos) continue;
      EXPECT_TRUE(App().GetLocalizationManager().GetTextFromLastLocalized(id.Text())) << id.Text();
    }
  }
  for (const char* category : {"Skyholm", "PvE", "PvP"}) {
    for (const Json::Value id : all[category].Elements()) EXPECT_TRUE(ids.contains(id.Text())) << id.Text();
  }
}

}  // namespace
