// Tries what usually breaks screens. This works with any screen.
#include <regex>

#include <gtest/gtest-spi.h>

#include "engine/base/Clock.h"
#include "engine/device/Preferences.h"
#include "game/app/AppProxy.h"
#include "game/cellar/ServerTime.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "tests/game/hub/Fixtures.h"

namespace {

using Lines = std::vector<std::string>;

constexpr float silence = 2;  // in seconds; the busy sign is visible by then

// Ignores numbers, because clocks go on meanwhile, and the order of the texts, which may change.
Lines TextsWithoutDigits() {
  static const std::regex time("([0-9]+ (w|d|h|min|s)\\b ?)+");  // after a second, "2 w" can be "1 w 6 d"
  Lines texts = Screen::Texts();
  for (std::string& text : texts) {
    text = std::regex_replace(text, time, "");
    std::erase_if(text, [](uint8_t c) { return std::isdigit(c); });
  }
  std::ranges::sort(texts);
  return texts;
}

std::map<std::string, int64_t> Purse(const ProfileData& player) {
  std::map<std::string, int64_t> purse;
  for (const auto& [currency, amount] : player.Currencies()) purse[currency] = amount;
  return purse;
}

}  // namespace

void HubTest::Cross(const Crossing& crossing) {
  CrossCovered(crossing);
  CrossPopupWhileLeaving(crossing);
  CrossRefusedWhileOpening(crossing);
  CrossAway(crossing);
  CrossMidnight(crossing);
  if (crossing.button.empty()) return;
  if (crossing.action.empty()) return CrossOpenedTwice(crossing);
  server.Refuse(crossing.action);
  CrossRefused(crossing);
  CrossSilent(crossing);
  server.Refuse("");
  CrossAskedTwice(crossing);
}

void HubTest::PutAway(float seconds) {
  World::SetPaused(true);
  AppProxy::SaveAndFinish();
  Clock::Advance(seconds);
  World::SetPaused(false);
}

void HubTest::CloseAndStartAgain() {
  AppProxy::SaveAndFinish();
  World::Reset();
  SystemPopups::Clear();
  Preferences::Reload();
  Boot();
  EXPECT_TRUE(Settle());
}

// Tries several times, because the restart breaks the connection, and a request can be lost with it.
void HubTest::HearThatItIs(int64_t serverTime) {
  server.RestartAt(serverTime);
  for (int32_t tries = 0; tries < 5 && ServerTime::Now < serverTime; ++tries) {
    App().GetProfile().SendProfileTransaction("UserController", "UserInit", {}, {}, WhenRefused::Note());
    EXPECT_TRUE(Settle());
  }
  Pass(1.5f);  // waiting features check the time every second, and then ask the server for news
  EXPECT_TRUE(Settle());
}

void HubTest::ComeTo(int64_t serverTime) {
  server.RestartAt(serverTime);
  App().GetNetworkManager().SetServerTimeDelta(serverTime - Clock::UtcSeconds());
  Step(0.02f);
}

void HubTest::CoverAndComeBack() {
  TendrilManager& screens = App().GetUIManager().GetTendrilManager();
  const Ref<TendrilCollection> cover = &screens.PushTendrilCollection("test.cover");
  Pass(0.3f);
  if (cover && screens.Current() == cover) screens.PopTendrilCollections(1);
  EXPECT_TRUE(Settle());
}

void HubTest::Open(const Crossing& crossing) {
  EXPECT_TRUE(Until(IsInHub));
  if (crossing.open) crossing.open();
  EXPECT_TRUE(Settle());
}

int32_t HubTest::Leave(const Crossing& crossing) {
  EXPECT_TRUE(Settle());
  Until([] { return Screen::Flaws().empty(); });  // new pictures may still be loading
  EXPECT_EQ(Screen::Flaws(), Lines());
  if (crossing.leave) crossing.leave();
  const int32_t presses = GoHome();
  EXPECT_EQ(std::exchange(problems, {}), Lines());
  return presses;
}

void HubTest::CrossCovered(const Crossing& crossing) {
  SCOPED_TRACE("covered and woken");
  const auto texts = [this] {
    Until([] { return !LabelThatSays("Downloading"); });  // it stays for a moment after the last download
    Pass(0.5f);                                           // some panels slide in after their screen
    return TextsWithoutDigits();
  };
  Open(crossing);
  const Lines before = texts();
  CoverAndComeBack();
  if (crossing.woken) {
    crossing.woken();
  } else {
    EXPECT_EQ(texts(), before);
  }
  Leave(crossing);
}

void HubTest::CrossRefused(const Crossing& crossing) {
  SCOPED_TRACE("refused");
  Open(crossing);
  const auto purse = Purse(App().GetProfile().ProfileData());
  const int32_t before = server.Answered(crossing.action);
  Tap(crossing.button);
  EXPECT_TRUE(Until([&] { return server.Answered(crossing.action) > before; }))
      << "nobody asks for the action";
  EXPECT_TRUE(Settle());
  EXPECT_EQ(Purse(App().GetProfile().ProfileData()), purse);
  if (crossing.refused) crossing.refused();
  Leave(crossing);
}

// The screen that sent the request is gone when the reply comes.
void HubTest::CrossSilent(const Crossing& crossing) {
  SCOPED_TRACE("left and covered while the server is silent");
  Open(crossing);
  const Vec2 button = Reach(crossing.button);
  server.SetSilent(true);
  TapAt(button);
  Back();
  CoverAndComeBack();
  server.SetSilent(false);
  Leave(crossing);
}

void HubTest::CrossAskedTwice(const Crossing& crossing) {
  SCOPED_TRACE("tapped twice, and again while the server is silent");
  Open(crossing);
  const Vec2 button = Reach(crossing.button);
  const int32_t before = server.Answered(crossing.action);
  server.SetSilent(true);
  TapAt(button, 2);
  for (float time = 0; time < silence; time += 0.1f) Step(0.1f);
  if (App().IsBusyConnecting()) TapAt(button);
  server.SetSilent(false);
  EXPECT_TRUE(Until([&] { return server.Answered(crossing.action) > before; }));
  EXPECT_TRUE(Settle());
  EXPECT_EQ(server.Answered(crossing.action) - before, 1);
  if (crossing.done) crossing.done();
  Leave(crossing);
}

void HubTest::CrossOpenedTwice(const Crossing& crossing) {
  SCOPED_TRACE("tapped twice");
  Open(crossing);
  Tap(crossing.button);
  if (crossing.done) crossing.done();
  const int32_t wayHome = Leave(crossing);
  Open(crossing);
  TapAt(Reach(crossing.button), 2);
  EXPECT_LE(Leave(crossing), wayHome) << "something has opened twice";
}

// The pop-up must be visible, and the back key must still lead home.
void HubTest::CrossPopupWhileLeaving(const Crossing& crossing) {
  SCOPED_TRACE("left while a pop-up comes");
  Open(crossing);
  if (crossing.leave) return crossing.leave();
  Input::Press(Key::Escape);
  for (int32_t frames = 0; frames < 4; ++frames) Step(0.02f);
  Helpers::QueueBasicPopup("In the way", "Somebody has something to say.", "Ah");
  Leave(crossing);
}

// Something may be missing then, but the game must not hang, or show the server's own error text.
void HubTest::CrossRefusedWhileOpening(const Crossing& crossing) {
  SCOPED_TRACE("refused while it opens");
  server.Refuse("*");
  {
    testing::TestPartResultArray missed;  // `open` may fail without an answer
    const testing::ScopedFakeTestPartResultReporter quiet(
        testing::ScopedFakeTestPartResultReporter::INTERCEPT_ONLY_CURRENT_THREAD, &missed);
    try {
      Open(crossing);
    } catch (const std::exception&) {
    }
  }
  server.Refuse("");
  GoHome();
  EXPECT_EQ(std::exchange(problems, {}), Lines());
}

void HubTest::CrossAway(const Crossing& crossing) {
  SCOPED_TRACE("put away for three minutes, and closed");
  for (const bool isClosed : {false, true}) {
    Open(crossing);
    if (crossing.change) crossing.change();
    isClosed ? CloseAndStartAgain() : PutAway(180);
    EXPECT_TRUE(Until(IsAtRest));
    GoHome();
    if (crossing.kept) crossing.kept();
  }
  EXPECT_EQ(std::exchange(problems, {}), Lines());
}

void HubTest::CrossMidnight(const Crossing& crossing) {
  SCOPED_TRACE("open at midnight");
  Open(crossing);
  TurnTheDay();
  Leave(crossing);
}
