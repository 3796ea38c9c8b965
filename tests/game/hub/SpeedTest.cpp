// Measures only the fullest screens. bench/ScreensBench.cpp measures all screens, including their drawing.
#include "tests/game/hub/Fixtures.h"
#include "tests/game/hub/FrameTimes.h"

namespace {

#ifdef __SANITIZE_ADDRESS__
constexpr double slowness = 10;
#else
constexpr double slowness = 1;
#endif

struct SpeedTest : HubTest {
  SpeedTest() : HubTest("rich", R"({"Level": 60, "Heroes": 12, "Won": 20})") {}

  void Step(float seconds) override {
    if (WebRequest::AnyUnderWay()) WebRequest::Await(0.01f);
    frames.Run(seconds);
  }

  FrameTimes frames;
};

// The limits are about ten times the usual values. The better of two tries counts.
TEST_F(SpeedTest, TheFullestScreensHoldNoFrameUp) {
  for (const std::string screen : {"Heroes", "Teams", "Store", "Inbox"}) {
    double opens = 1e9, rests = 1e9;
    for (int32_t tries = 0; tries < 2; ++tries) {
      Reach(screen);
      frames.Forget();
      Tap(screen);
      opens = std::min(opens, frames.Longest());
      frames.Forget();
      Pass(1);
      rests = std::min(rests, frames.Usual());
      GoHome();
    }
    EXPECT_LT(opens, 50 * slowness) << screen;
    EXPECT_LT(rests, 0.5 * slowness) << screen;
  }
}

}  // namespace
