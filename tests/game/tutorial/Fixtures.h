#pragma once

#include "game/battle/TurnBasedCombatState.h"
#include "game/battle/hud/BattleUIController.h"
#include "game/battle/hud/CharacterStatusEffect.h"
#include "game/battle/results/RewardsV2UIController.h"
#include "game/teams/VersusUIHub.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "tests/game/battle/Fixtures.h"

// A new player who does everything that the game points at.
struct TutorialTest : FightTest {
  explicit TutorialTest(const std::string& changes = "{}") : FightTest("newcomer", changes) {}
  void SetUp() override { Boot(); }

  static ProfileData& Player() { return App().GetProfile().ProfileData(); }

  // Does one thing that the game asks for. False if there is nothing that the test recognizes.
  bool DoWhatIsAsked() {
    const auto pointer = World::FindFirst<UIHighlightController>();
    if (App().GetCutsceneManager().CurrentCutscene()) {
      See("cutscene");
      Input::Tap({640, 120});
    } else if (App().GetPopupManager().IsDisplayingPopup()) {
      See("popup");
      bool isAnswered = false;
      for (const char* yes : {"OK", "Take", "Stay", "Continue", "Close"}) {
        const Ref<Label> button = LabelThatSays(yes);
        if (button) Input::Tap(Screen::PixelOf(button->Owner()));
        isAnswered |= button != nullptr;
      }
      if (!isAnswered) Back();
    } else if (App().GetUIManager().GetHighlighted() && pointer) {
      See("pointer");
      LookAtWhatIsLit(*pointer);
      const Vec2 pixel = Screen::PixelOf(*pointer->Owner().FindChild("Hole"));
      Input::Add({InputEvent::Kind::FingerDown, 0, pixel});
      Pass(pointer->Owner().FindChild("Arrows/HoldTop")->ActiveSelf() ? 1.5f : 0.1f);
      Input::Add({InputEvent::Kind::FingerUp, 0, pixel});
    } else if (const auto hero = Chooser(); hero && !pointer) {
      const auto targets = App().GetBattleUIController().TargetsOf(
          *hero, App().GetBattleUIController().GetCurrentAbilityProtoId());
      if (targets.ValidTargetsCombatantList.empty()) return false;
      for (const auto& bar : World::FindAll<CharacterStatusEffect>()) {
        if (bar->GetCombatantId() == targets.ValidTargetsCombatantList.front()->Id())
          Input::Tap(Screen::PixelOf(bar->Owner()));
      }
    } else if (World::FindFirst<VersusUIHub>() && !Screen::Named("Costbutton").empty()) {
      server.SetSilent(false);  // the fight waits for the server anyway
      Input::Tap(Screen::PixelOf(*Screen::Named("Costbutton").front()));
      Settle();
    } else if (const Ref<Label> more = LabelThatSays("Tap to go on")) {
      See("news");
      Input::Tap(Screen::PixelOf(more->Owner()));
    } else if (World::FindFirst<RewardsV2UIController>()) {
      See("result");
      Pass(2);
      Back();
      Settle();  // a second press would also leave the map
    } else if (const Ref<Label> reward = LabelThatSays("Collect")) {
      Input::Tap(Screen::PixelOf(reward->Owner()));
      Settle();
    } else {
      return false;
    }
    Pass(0.4f);
    return true;
  }

  static void LookAtWhatIsLit(const UIHighlightController& pointer) {
    const Object &hole = *pointer.Owner().FindChild("Hole"),
                 &meant = App().GetUIManager().GetHighlighted()->Owner();
    const Widget& light = *hole.Get<Widget>();
    const auto size = static_cast<float>(std::min(light.Width(), light.Height()));
    EXPECT_GE(size, 40) << meant.Path();
    EXPECT_LT(Distance(Screen::PixelOf(hole), Screen::PixelOf(meant)) * UIRoot::PixelSize(), size / 2)
        << meant.Path();
  }

  template <class F>
  void FollowUntil(const char* what, F reached) {
    int32_t steps = 0;
    for (int32_t idle = 0; !reached(); ++steps) {
      if (_serverStutters) server.SetSilent(steps % 10 < 4);
      idle = DoWhatIsAsked() ? 0 : idle + 1;
      if (idle > 900 || steps > 2500) {
        See("stuck");
        throw std::runtime_error(std::string("The tutorial does not lead to ") + what + "; the screen says " +
                                 testing::PrintToString(Screen::Texts()));
      }
      Pass(0.1f);
    }
  }
  // This also works while something on the screen is pointed at.
  void LeaveForHub() {
    for (int32_t presses = 0; Settle() && !Hud() && presses < 8; ++presses) Back();
    ASSERT_TRUE(Hud());
  }
  void See(const std::string& what) {
    if (++_pictures < 60) KeepPicture("tutorial-" + std::to_string(_pictures) + "-" + what);
  }

  int32_t _pictures = 0;
  bool _serverStutters = false;
};
