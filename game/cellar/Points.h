#pragma once

#include "json/Standard.h"

// How the numbers of a battle become health, damage, shields and turns. Whatever a record holds, nothing
// overflows: what does not fit stops at the limit, and what is no number counts as 0.

inline int32_t LimitPoints(int64_t points) {
  constexpr int64_t limit = std::numeric_limits<int32_t>::max();
  return static_cast<int32_t>(std::clamp(points, -limit, limit));
}

inline int32_t AddPoints(int32_t a, int32_t b) {
  return LimitPoints(int64_t{a} + b);
}

inline int32_t TruncateToPoints(float value) {
  return std::isnan(value) ? 0 : LimitPoints(static_cast<int64_t>(std::clamp(value, -0x1p32f, 0x1p32f)));
}

inline int32_t FloorToPoints(float value) {
  return TruncateToPoints(std::floor(value));
}

// Halves go up.
inline int32_t RoundToPoints(float value) {
  return FloorToPoints(value + 0.5f);
}
