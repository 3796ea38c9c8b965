#pragma once

#include "json/Standard.h"

// The one clock. All but UTC may run ahead of the wall together: a run without a window need not sleep.
class Clock {
 public:
  // Scaled: stand still at a time scale of 0.
  static float FrameTime();
  static double Time();
  static void SetTimeScale(float scale);

  // Never scaled.
  static float UnscaledFrameTime();
  static double SinceStart();      // seconds, moving within a frame too
  static uint32_t Milliseconds();  // a tick count that wraps: for seeds
  static int64_t FrameNumber();

  static int64_t UtcSeconds();
  static int64_t UtcMilliseconds();

  // Begins a frame that lasted so long. World::Frame calls it.
  static void Advance(float seconds);
  // Tests set the time of day; nothing sets it back to the wall's.
  static void SetUtcMilliseconds(std::optional<int64_t> now);
  static void Reset();
};
