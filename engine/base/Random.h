#pragma once

#include "engine/base/Math.h"

// The engine's general generator, for what the player sees. What must come out the same everywhere (a battle)
// brings its own.
class Random {
 public:
  static void SetSeed(uint32_t seed);
  static uint32_t Seed();
  static float Value();                             // 0 to 1, both included
  static int32_t Range(int32_t low, int32_t high);  // high excluded; low when there is nothing between
  static float Range(float low, float high);        // both included, in either order
  static Vec2 InsideCircle();
  static Vec3 InsideSphere();
};
