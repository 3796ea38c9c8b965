#pragma once

#include "engine/base/Math.h"
#include "json/Enum.h"

// Assigns the screen to one of a few classes. Layouts and cameras adapt to these.
class AspectRatio {
 public:
  JSON_MEMBER_ENUM(Ratio, r_unset = 0, r_3_2 = 1, r_4_3 = 2, r_16_9 = 3, r_16_10 = 4, r_17_10 = 5, r_18_9 = 6,
                   r_20_9 = 7, r_unknown = 8);

  // Determined only once: if the screen changes later, it keeps its class.
  static Ratio GetAspectRatio();
  static Ratio OfWindow();  // as it is now
  // A screen of 18:9 counts as 20:9.
  static Ratio GetClosestAspectRatio(Vec2 screen);
};
