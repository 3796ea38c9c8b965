#pragma once

#include "engine/objects/Object.h"

class Widget;

// What opens beside the finger, on the side that has more room, and within limits that its layout marks.
class FingerCard : public Component {
 public:
  static void Describe(Type<FingerCard>& type);

  // Where the finger is or was last, in the world of the screens.
  static Vec3 FingerPosition();

 protected:
  // The low limit wins where the two contradict each other.
  static float Within(float value, float low, float high) {
    return value < low ? low : std::min(value, high);
  }

  // From the finger to the middle of the card, in the world.
  float SideStep() const;
  Vec2 TopLeftLimit() const;
  Vec2 BottomRightLimit() const;

  Ref<Widget> clickBorder;  // as large as the card
  float borderMargin = 0;

 private:
  Ref<Widget> topLeftOriginPoint, bottomRightOriginPoint;
};
