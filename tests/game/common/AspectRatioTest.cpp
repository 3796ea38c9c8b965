#include "game/common/AspectRatio.h"

#include <gtest/gtest.h>

namespace {

using Ratio = AspectRatio::Ratio;

TEST(AspectRatioTest, FindsTheClosestShape) {
  struct Case {
    float width, height;
    Ratio expected;
  };
  const Case cases[] = {
      {1920, 1080, Ratio::r_16_9}, {2560, 1600, Ratio::r_16_10}, {1024, 768, Ratio::r_4_3},
      {2160, 1080, Ratio::r_20_9}, {2400, 1080, Ratio::r_20_9},  {1920, 0, Ratio::r_unknown},
  };
  for (const Case& tried : cases) {
    EXPECT_EQ(AspectRatio::GetClosestAspectRatio(tried.width, tried.height), tried.expected)
        << tried.width << " x " << tried.height;
  }
}

}  // namespace
