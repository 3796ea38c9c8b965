#pragma once

#include "json/Standard.h"

// Converts the numbers of a battle to health, damage, shields and turns. Whatever a record contains, nothing
// overflows: values that are too large stop at the limit, and NaN counts as 0.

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

// Rounds halves up.
inline int32_t RoundToPoints(float value) {
  return FloorToPoints(value + 0.5f);
}
