#include "game/battle/hud/SegmentedHealthBar.h"

static const Json::Registered<SegmentedHealthBar> registered;

int32_t SegmentedHealthBar::SegmentsFor(int32_t maximum, float average) {
  const float quarters = average > 0 ? static_cast<float>(maximum) / (average * 0.25f) : 0;
  return static_cast<int32_t>(std::clamp(std::nearbyint(quarters), 2.0f, 12.0f));
}

void SegmentedHealthBar::Setup(int32_t segments) {
  _segments = segments;
  MarkChanged();
}

void SegmentedHealthBar::Fill(Geometry& geometry) {
  const std::optional<Source> notch = PictureNow();
  if (!notch) return;
  const Rect bar = LocalRect();
  for (int32_t i = 1; i < _segments; ++i) {
    const float x = bar.x + bar.w * static_cast<float>(i) / static_cast<float>(_segments);
    geometry.AddQuad({x - notch->size.x / 2, bar.y, notch->size.x, bar.h}, notch->uv, Color32(Tint()));
  }
}
