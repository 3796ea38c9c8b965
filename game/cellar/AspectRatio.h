#pragma once

#include "engine/base/Math.h"
#include "json/Enum.h"

// Sorts the screen into one of a few classes, by which layouts and cameras choose.
class AspectRatio {
 public:
  JSON_MEMBER_ENUM(Ratio, r_unset = 0, r_3_2 = 1, r_4_3 = 2, r_16_9 = 3, r_16_10 = 4, r_17_10 = 5, r_18_9 = 6,
                   r_20_9 = 7, r_unknown = 8);

  // Worked out once: a screen that changes later keeps its class.
  static Ratio GetAspectRatio();
  static Ratio OfWindow();  // as it is now
  // A screen of 18:9 counts as 20:9.
  static Ratio GetClosestAspectRatio(Vec2 screen);
};
