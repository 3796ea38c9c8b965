// Leaves screens while something else is happening, as impatient players do.
#include "game/arena/PvpHub.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/survival/SurvivalModeVersusUIHub.h"
#include "game/teams/VersusUIHub.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "tests/game/hub/Fixtures.h"

namespace {

struct LeavingTest : HubTest {
  LeavingTest() : HubTest("rich", R"({"Won": 16})") {}

  void OpenArena() {
    PvpHub::Show("");
    Settle();
    if (!Screen::Named("Frame/First").empty()) Tap("Frame/Close");
  }
  struct TeamScreen {
    const char* key;
    std::function<void()> open;
  };
  const TeamScreen teamScreens[3] = {
      {VersusUIHub::UIKey, [&] { VersusScreenParams::GenerateParams("battle_1_4").Show(); }},
      {VersusUIHub::UIKey,
       [&] {
         OpenArena();
         Tap("Rows/Match/Victory/Fight");
       }},
      {SurvivalModeVersusUIHub::UIKey,
       [&] {
         TapOnRoom("SurvivalModeRoom");
         Tap("Info/Fight");
       }},
  };
  static bool IsOpen(const char* screen) {
    return App().GetUIManager().GetTendrilManager().ExistUIElementWithPrefabId(screen);
  }
};

TEST_F(LeavingTest, WhoSharesAPictureAndGoesBackAtOnceGetsAway) {
  for (const TeamScreen& team : teamScreens) {
    for (int32_t frames = 0; frames <= 3; ++frames) {
      SCOPED_TRACE(std::string(team.key) + " after " + std::to_string(frames));
      team.open();
      ASSERT_TRUE(Settle() && IsOpen(team.key));
      const Vec2 share = Reach("NativeShareButton"), back = Reach("Bar/BackButton");
      Input::Tap(share);
      for (int32_t i = 0; i < frames; ++i) Step(0.02f);
      Input::Tap(back);
      Settle();
      EXPECT_TRUE(Reads("The picture is here"));
      Back();
      if (IsOpen(team.key)) Tap("Bar/BackButton");  // the notice came first, and blocked the tap
      EXPECT_FALSE(IsOpen(team.key));
      GoHome();
    }
  }
}

TEST_F(LeavingTest, APopupThatLeadsBackLeadsNoFurtherThanHome) {
  for (const TeamScreen& team : teamScreens) {
    for (int32_t frames = 0; frames <= 4; frames += 2) {
      SCOPED_TRACE(std::string(team.key) + " after " + std::to_string(frames));
      team.open();
      ASSERT_TRUE(Settle() && IsOpen(team.key));
      SkyholmState::ReturnToSkyholmUI();
      for (int32_t i = 0; i < frames; ++i) Step(0.02f);
      const Ref<BaseVersusHub> screen = World::FindFirst<BaseVersusHub>();
      Helpers::QueueBasicPopup("A new day", "The way leads back.", "",
                               {screen.Get(), &BaseVersusHub::OnBack});
      EXPECT_EQ(GoHome(), 0);
    }
  }
  OpenArena();
  const Ref<PvpHub> arena = World::FindFirst<PvpHub>();
  Helpers::QueueBasicPopup("A new day", "The way leads back.", "", {arena.Get(), &PvpHub::OnBack});
  Settle();
  SkyholmState::ReturnToSkyholmUI();
  EXPECT_EQ(GoHome(), 0);
}

}  // namespace
