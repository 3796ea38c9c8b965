#pragma once

#include "engine/toolkit/Sprite.h"

// The notches on a bar; each shows the sprite in its original size. A segment stands for a quarter of the
// combatants' average health, so that the player can tell strong combatants from weak ones at a glance.
class SegmentedHealthBar final : public Sprite {
 public:
  static void Describe(Type<SegmentedHealthBar>& type) { type.Base<Sprite>(); }

  static int32_t SegmentsFor(int32_t maximum, float average);  // 2 to 12
  void Setup(int32_t segments);
  void Fill(Geometry& geometry) override;

 private:
  int32_t _segments = 1;
};
