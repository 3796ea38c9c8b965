#include "engine/base/Clock.h"

#include <chrono>
#include <ctime>

namespace {

using Wall = std::chrono::steady_clock;

struct State {
  float frameTime = 0;
  float unscaledFrameTime = 0;
  float scale = 1;
  double time = 0;
  double unscaledTime = 0;
  int64_t frame = 0;
  Wall::time_point frameBegan = Wall::now();
  std::optional<int64_t> utc;
};

State now;

// In milliseconds. This goes on while the machine sleeps, and does not change when somebody sets the date.
int64_t SinceItWasSwitchedOn() {
  timespec time;
  clock_gettime(CLOCK_BOOTTIME, &time);
  return time.tv_sec * 1000 + time.tv_nsec / 1'000'000;
}

}  // namespace

float Clock::FrameTime() {
  return now.frameTime;
}
double Clock::Time() {
  return now.time;
}
void Clock::SetTimeScale(float scale) {
  now.scale = std::max(scale, 0.0f);
}
float Clock::UnscaledFrameTime() {
  return now.unscaledFrameTime;
}

double Clock::SinceStart() {
  return now.unscaledTime + std::chrono::duration<double>(Wall::now() - now.frameBegan).count();
}

uint32_t Clock::Milliseconds() {
  return static_cast<uint32_t>(static_cast<int64_t>(SinceStart() * 1000));
}
int64_t Clock::FrameNumber() {
  return now.frame;
}
int64_t Clock::UtcSeconds() {
  return UtcMilliseconds() / 1000;
}

int64_t Clock::UtcMilliseconds() {
  if (now.utc) return *now.utc;
  // The server counts in the same way, so both begin each second together. Otherwise, each reply could move
  // the game's time a little.
  static const int64_t switchedOnAt = std::time(nullptr) - SinceItWasSwitchedOn() / 1000;
  return switchedOnAt * 1000 + SinceItWasSwitchedOn();
}

void Clock::Advance(float seconds) {
  // The time since the start never runs backwards. So a frame adds at least the real time that could be read
  // during the last one.
  const double seen = std::chrono::duration<double>(Wall::now() - now.frameBegan).count();
  now.frameBegan = Wall::now();
  now.unscaledFrameTime = seconds;
  now.frameTime = seconds * now.scale;
  now.time += now.frameTime;
  now.unscaledTime += std::max<double>(seconds, seen);
  ++now.frame;
}

void Clock::SetUtcMilliseconds(std::optional<int64_t> utc) {
  now.utc = utc;
}
void Clock::Reset() {
  now = State();
}
