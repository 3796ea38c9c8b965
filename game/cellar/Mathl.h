#pragma once

#include "json/Standard.h"

// Calculations for amounts of 64 bits.
class Mathl {
 public:
  template <class T>
  static T Min(T a, T b) {
    return a < b ? a : b;
  }
  template <class T>
  static T Max(T a, T b) {
    return b < a ? a : b;
  }
  // The bounds may come in either order.
  static int64_t Clamp(int64_t value, int64_t a, int64_t b) {
    return std::clamp(value, Min(a, b), Max(a, b));
  }

  // Subtracts from the end value, so that a counter reaches it exactly, however large it is.
  static int64_t LerpUnclamped(int64_t from, int64_t to, float t) {
    return to - static_cast<int64_t>(static_cast<float>(to - from) * (1 - t));
  }
  static int64_t Lerp(int64_t from, int64_t to, float t) {
    return LerpUnclamped(from, to, std::clamp(t, 0.0f, 1.0f));
  }

  static int64_t FloorToLong(double value) { return static_cast<int64_t>(std::floor(value)); }
  static int64_t CeilToLong(double value) { return static_cast<int64_t>(std::ceil(value)); }
  static double Abs(double value) { return std::abs(value); }
};
