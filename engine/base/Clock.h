#pragma once

#include "json/Standard.h"

// The only clock. Without a window, frames need no sleep: then all times but UTC run faster than real time.
class Clock {
 public:
  // Scaled: these stand still at a time scale of 0.
  static float FrameTime();
  static double Time();
  static void SetTimeScale(float scale);

  // Never scaled.
  static float UnscaledFrameTime();
  static double SinceStart();      // in seconds; also advances within a frame
  static uint32_t Milliseconds();  // a tick count that wraps around; for seeds
  static int64_t FrameNumber();

  static int64_t UtcSeconds();
  static int64_t UtcMilliseconds();

  // Begins a frame, with this as its frame time. World::Frame calls it.
  static void Advance(float seconds);
  // For tests: sets the time of day. Without a value, the real time counts again.
  static void SetUtcMilliseconds(std::optional<int64_t> now);
  static void Reset();
};
