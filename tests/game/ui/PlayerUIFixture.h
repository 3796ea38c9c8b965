#pragma once

#include "engine/objects/Layout.h"
#include "engine/toolkit/Touch.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "json/Parser.h"
#include "tests/game/app/BootFixture.h"
#include "tests/game/ui/Screen.h"

// The packaged game with a new player of the real server, and with an empty screen.
class PlayerUITest : public ServedBootTest {
 protected:
  void SetUp() override {
    Touch::Reset();  // otherwise a click of the last test and one of this test could be a double click
    StartWithoutHub();
    ASSERT_TRUE(Until([] { return IsBooted() && !App().IsBusyConnecting() && !UI().QueueIsBusy(); }));
    Wait(1);
    ASSERT_TRUE(Until([] { return !WebRequest::AnyUnderWay(); })) << "a reply would undo what a test changes";
    Wait(0.1f);
    UI().DismissEverything();
  }
  void TearDown() override { EXPECT_EQ(problems, std::vector<std::string>()); }

  static UIManager& UI() { return App().GetUIManager(); }
  static bool IsIn(const char* state) {
    const Ref<IGameState> current = App().GetGameStateManager().GetCurrentState();
    return current && current->Name() == state;
  }
  static void SetHeld(const char* currency, int64_t amount) {
    App().GetProfile().ProfileData().SetCurrency(currency, amount);
  }
  void Wait(float seconds) {
    for (; seconds > 0; seconds -= 0.05f) Step(0.05f);
  }
};
