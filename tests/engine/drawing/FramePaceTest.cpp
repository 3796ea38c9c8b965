#include "engine/drawing/FramePace.h"

#include <gtest/gtest.h>

#include <random>

namespace {

struct Screen {
  int32_t told;     // the refresh rate that it reports, per second
  double real;      // its real refresh rate; 0 if the game never waits for it
  int32_t ahead{};  // how many pictures can wait for it before the game has to
  double work = 0.0015;
};

struct Seen {
  double frames = 0, odd = 0;  // per second: all frames, and those that last longer or shorter than most
};

Seen Play(const Screen& screen, bool isPaced) {
  constexpr double calm = 3, end = 23;
  std::minstd_rand chance;
  const auto some = [&](double least, double most) {
    return std::uniform_real_distribution<double>(least, most)(chance);
  };
  FramePace pace;
  std::vector<int64_t> shown(8, 0), lengths;
  for (double begun = 0, now = 0, waited = 0; now < end;) {
    const double due = isPaced ? pace.NextBegin(begun, now, waited, screen.told, 60) : begun + 0.015;
    begun = std::max(now, due) + some(0, 0.0001);
    const double drawn = std::max(begun + screen.work * some(0.95, 1.05), pace.Due());
    now = drawn;
    if (screen.real > 0) {
      const auto at = [&](int32_t back) { return static_cast<double>(shown.end()[-back]) / screen.real; };
      if (screen.ahead > 0) now = std::max(now, at(screen.ahead));
      shown.push_back(std::max(static_cast<int64_t>(now * screen.real), shown.back()) + 1);
      if (screen.ahead == 0) now = at(1);
      now += some(0, 0.0001);
    }
    waited = now - drawn;
    if (now > calm) lengths.push_back(shown.back() - shown.end()[-2]);
  }
  const auto usual =
      std::ranges::max(lengths, {}, [&](int64_t each) { return std::ranges::count(lengths, each); });
  const auto same = static_cast<double>(std::ranges::count(lengths, usual)),
             all = static_cast<double>(lengths.size());
  return {all / (end - calm), (all - same) / (end - calm)};
}

TEST(FramePace, IsEvenOnEveryScreen) {
  for (const int32_t rate : {75, 100, 120, 144, 165, 240}) {
    const auto real = static_cast<double>(rate);
    for (const Screen& screen :
         {Screen{rate, real}, {rate, real, 1}, {rate, real, 2}, {rate, real, 0, 0.0083}}) {
      const Seen seen = Play(screen, true);
      EXPECT_LT(seen.odd, 2) << rate << " " << screen.ahead << " " << screen.work;
      EXPECT_GT(seen.frames, 59) << rate << " " << screen.ahead << " " << screen.work;
    }
  }
}

TEST(FramePace, LeavesToItselfWhatIsNoSuchScreen) {
  for (const Screen& screen : std::vector<Screen>{{60, 60, 0},
                                                  {60, 60, 2},
                                                  {60, 144},
                                                  {0, 144},
                                                  {0, 60},
                                                  {144, 60},
                                                  {120, 60, 1},
                                                  {75, 0},
                                                  {120, 0},
                                                  {240, 0},
                                                  {144, 0, 0, 1.0 / 144},
                                                  {75, 0, 0, 1.0 / 75}}) {
    const Seen usual = Play(screen, false), paced = Play(screen, true);
    EXPECT_NEAR(paced.frames, usual.frames, 2) << screen.told << " " << screen.real;
    EXPECT_NEAR(paced.odd, usual.odd, 1) << screen.told << " " << screen.real;
  }
}

}  // namespace
