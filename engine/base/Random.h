#pragma once

#include "engine/base/Math.h"

// The engine's general random numbers, for what the player sees. Whatever must give the same results
// everywhere, such as a battle, has its own generator.
class Random {
 public:
  static void SetSeed(uint32_t seed);
  static uint32_t Seed();
  static float Value();                             // 0 to 1, both included
  static int32_t Range(int32_t low, int32_t high);  // high excluded; low if the range is empty
  static float Range(float low, float high);        // both included, in either order
  static Vec2 InsideCircle();
  static Vec3 InsideSphere();
};
