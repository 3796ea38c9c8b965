#include "game/ui/kit/highlights/UIHighlightWidget.h"

#include <numbers>

#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<UIHighlightWidget> registered;

namespace {

constexpr float beyond = 3000;  // how far the color reaches past the hole: to the far corner of a wide screen
const Color32 invisible{0, 0, 0, 0};

struct Corner {
  Vec2 place;
  Color32 color;
};

void AddQuad(Geometry& geometry, std::initializer_list<Corner> corners) {
  for (const Corner& corner : corners) geometry.Add(Vec3(corner.place, 0), Vec2(0), corner.color);
}

// The eight cells around the middle one of a grid. Corner cells are split from their outermost corner to
// their innermost one, so that the edge stays even there.
void AddFrame(Geometry& geometry, const std::array<Vec2, 4>& lines, Color32 outside, Color32 inside) {
  const auto corner = [&](int x, int y) {
    const bool inner = (x == 1 || x == 2) && (y == 1 || y == 2);
    return Corner{{lines[x].x, lines[y].y}, inner ? inside : outside};
  };
  for (int x = 0; x < 3; ++x) {
    for (int y = 0; y < 3; ++y) {
      if (x == 1 && y == 1) continue;
      const Corner bottomLeft = corner(x, y), topLeft = corner(x, y + 1);
      const Corner topRight = corner(x + 1, y + 1), bottomRight = corner(x + 1, y);
      if (x + y == 2 && inside != outside) {
        AddQuad(geometry, {topLeft, topRight, bottomRight, bottomLeft});
      } else {
        AddQuad(geometry, {bottomLeft, topLeft, topRight, bottomRight});
      }
    }
  }
}

}  // namespace

void UIHighlightWidget::Describe(Type<UIHighlightWidget>& type) {
  type.Base<Widget>();
  type.Field("highlightThickness", &UIHighlightWidget::highlightThickness);
  type.Field("highlightStyle", &UIHighlightWidget::highlightStyle);
  type.Field("highlightButton", &UIHighlightWidget::highlightButton);
}

void UIHighlightWidget::Fill(Geometry& geometry) {
  const Vec2 half = Vec2(Width(), Height()) * 0.5f;
  switch (highlightStyle) {
    case UIHighlightStyle::Square:
      return FillSquare(geometry);
    case UIHighlightStyle::Circle:
      return FillRound(geometry, Vec2(std::max(half.x, half.y) + padding));
    case UIHighlightStyle::Oval:
      return FillRound(geometry, half + padding);
  }
}

void UIHighlightWidget::FillSquare(Geometry& geometry) {
  const Color32 color(Tint());
  const Rect hole = DrawRect();
  const Vec2 low(hole.x, hole.y), high(hole.x + hole.w, hole.y + hole.h);
  const float edge = highlightThickness;
  AddFrame(geometry, {low, low + edge, high - edge, high}, color, invisible);
  AddFrame(geometry, {low - beyond, low, high, high + beyond}, color, color);
}

void UIHighlightWidget::FillRound(Geometry& geometry, Vec2 radii) {
  constexpr int segments = 32;
  const Color32 color(Tint());
  const auto addRing = [&](Vec2 inner, Color32 innerColor, Vec2 outer) {
    for (int i = 0; i <= segments; ++i) {
      const float from = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / segments;
      const float to =
          static_cast<float>(std::min(i + 1, segments)) * 2 * std::numbers::pi_v<float> / segments;
      const Vec2 a(std::cos(from), std::sin(from)), b(std::cos(to), std::sin(to));
      AddQuad(geometry,
              {{inner * a, innerColor}, {outer * a, color}, {outer * b, color}, {inner * b, innerColor}});
    }
  };
  addRing(radii, invisible, radii + highlightThickness);
  addRing(radii + highlightThickness, color, radii + beyond);
}
