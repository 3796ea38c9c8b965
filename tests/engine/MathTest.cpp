#include "engine/base/Math.h"

#include <gtest/gtest.h>

TEST(MathTest, TurnsOneDirectionIntoAnotherAlsoIntoItsOpposite) {
  const std::pair<Vec3, Vec3> cases[] = {
      {{1, 0, 0}, {0, 0, 3}}, {{0, 2, 0}, {0, -1, 0}}, {{1, 0, 0}, {-1, 0, 0}}, {{1, 1, 0}, {2, 2, 0}}};
  for (const auto& [from, to] : cases) {
    EXPECT_LT(Distance(FromToRotation(from, to) * Normalize(from), Normalize(to)), 0.001f);
    const Vec3 half = Slerp(from, to, 0.5f);
    EXPECT_NEAR(Angle(from, half), Angle(half, to), 0.01f);
    EXPECT_NEAR(Length(half), (Length(from) + Length(to)) / 2, 0.001f);
  }
}

TEST(MathTest, TurnsTowardsByNoMoreThanItMay) {
  const Quat from = FromEuler({0, 350, 0}), to = FromEuler({0, 80, 0});
  EXPECT_NEAR(ToEuler(RotateTowards(from, to, 30)).y, 20, 0.01f);
  EXPECT_EQ(RotateTowards(from, to, 100), to);
}

TEST(MathTest, ADampedValueComesOutTheSameAtAnyFrameRateAndNeverSwingsOver) {
  const auto after = [](int frames, float speed) {
    Vec3 value(0), velocity(speed, 0, 0);
    for (int i = 0; i < frames; ++i) value = SmoothDamp(value, {10, 0, 0}, velocity, 0.5f, 1.0f / frames);
    return value.x;
  };
  EXPECT_NEAR(after(5, 0), after(200, 0), 0.01f);
  EXPECT_GT(after(60, 0), 9);
  EXPECT_EQ(after(60, 500), 10);
}
