#pragma once

#include "engine/objects/Object.h"

class Widget;

// A card that opens beside the finger, on the side that has more room, and within the limits of its layout.
class FingerCard : public Component {
 public:
  static void Describe(Type<FingerCard>& type);

  // The present or last position of the finger, in the world of the screens.
  static Vec3 FingerPosition();

 protected:
  // If the limits contradict each other, the low one wins.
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
