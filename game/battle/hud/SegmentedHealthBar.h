#pragma once

#include "engine/toolkit/Sprite.h"

// The notches on a bar, each its sprite at its own size. A segment stands for a quarter of the health that
// the battle's combatants have on average, so that a glance tells the tough from the frail.
class SegmentedHealthBar final : public Sprite {
 public:
  static void Describe(Type<SegmentedHealthBar>& type) { type.Base<Sprite>(); }

  static int32_t SegmentsFor(int32_t maximum, float average);  // 2 to 12
  void Setup(int32_t segments);
  void Fill(Geometry& geometry) override;

 private:
  int32_t _segments = 1;
};
