#include "game/ui/kit/widgets/UIGradientWidget.h"

#include <numbers>

#include "engine/drawing/Shader.h"
#include "game/data/config/IntRGBColor.h"

static const Json::Registered<UIGradientWidget> registered;

namespace {

// Adds a part of the whole, measured from 0 to 1. The colors go clockwise from the bottom left.
void AddPart(Geometry& geometry, const Rect& whole, const Rect& part, const std::array<Color32, 4>& colors) {
  geometry.AddQuad(
      {whole.x + whole.w * part.x, whole.y + whole.h * part.y, whole.w * part.w, whole.h * part.h}, part,
      colors[0]);
  std::ranges::copy(colors, geometry.colors.end() - 4);
}

}  // namespace

void UIGradientWidget::Describe(Type<UIGradientWidget>& type) {
  type.Base<Widget>();
  type.Field("backgroundColor", &UIGradientWidget::backgroundColor);
  type.Field("radialCenterColor", &UIGradientWidget::radialCenterColor);
  type.Field("radialExternalColor", &UIGradientWidget::radialExternalColor);
  type.Field("centerColor", &UIGradientWidget::centerColor);
  type.Field("edgeColor", &UIGradientWidget::edgeColor);
}

UIGradientWidget::UIGradientWidget()
    : backgroundColor(IntRGBColor(51, 51, 51, 255)),
      radialCenterColor(IntRGBColor(143, 121, 110, 63)),
      radialExternalColor(IntRGBColor(143, 121, 110, 0)),
      centerColor(IntRGBColor(0, 0, 0, 0)),
      edgeColor(IntRGBColor(0, 0, 0, 127)) {
  SetShader(Shader::Find("Unlit/Opaque Colored"));
}

void UIGradientWidget::Fill(Geometry& geometry) {
  geometry.AddQuad(DrawRect(), {0, 0, 1, 1}, Tinted(backgroundColor));
  FillGlow(geometry);
  FillShade(geometry);
}

// Draws half a disc around a point below the widget. Points outside of the widget are moved to its edges.
void UIGradientWidget::FillGlow(Geometry& geometry) const {
  constexpr int segments = 15;
  const Rect rect = DrawRect();
  const Vec2 low(rect.x, rect.y), high(rect.x + rect.w, rect.y + rect.h);
  const Vec2 center(rect.x + rect.w / 2, rect.y - rect.h * 0.2f);
  const float radius = rect.w / 2 * 1.2f;
  const auto add = [&](Vec2 point, const Color& color) {
    geometry.Add(Vec3(Min(Max(point, low), high), 0), Vec2(0), Tinted(color));
  };
  Vec2 previous(high.x, center.y);
  for (int i = 0; i <= segments; ++i) {
    const float angle = static_cast<float>(i) * std::numbers::pi_v<float> / segments;
    const Vec2 rim = center + radius * Vec2(std::cos(angle), std::sin(angle));
    add(center, radialCenterColor);
    add(center, radialCenterColor);
    add(rim, radialExternalColor);
    add(std::exchange(previous, rim), radialExternalColor);
  }
}

void UIGradientWidget::FillShade(Geometry& geometry) const {
  constexpr float band = 0.4f;  // of the width, at each side
  constexpr float stop = 0;     // of the height: from here on upward
  const Rect rect = DrawRect();
  const Color32 clear = Tinted(centerColor), dark = Tinted(edgeColor);
  AddPart(geometry, rect, {0, 0, band, 1}, {dark, dark, clear, clear});
  AddPart(geometry, rect, {band, 0, 1 - 2 * band, 1}, {clear, clear, clear, clear});
  AddPart(geometry, rect, {1 - band, 0, band, 1}, {clear, clear, dark, dark});
  AddPart(geometry, rect, {0, 0, 1, stop}, {clear, clear, clear, clear});
  AddPart(geometry, rect, {0, stop, 1, 1 - stop}, {clear, dark, dark, clear});
}

Color32 UIGradientWidget::Tinted(const Color& color) const {
  const Color32 own(color), tint(Tint());
  const auto mix = [](uint8_t a, uint8_t b) { return static_cast<uint8_t>(a * b / 255); };
  return {mix(own.r, tint.r), mix(own.g, tint.g), mix(own.b, tint.b), mix(own.a, tint.a)};
}
