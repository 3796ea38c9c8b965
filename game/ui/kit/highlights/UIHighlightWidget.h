#pragma once

#include "engine/toolkit/Widget.h"

class HoldButtonElement;
class UIButton;

JSON_ENUM(UIHighlightStyle, Square, Circle, Oval);

// Covers the whole screen with one color, except for a hole with a soft edge at the place of the widget.
class UIHighlightWidget final : public Widget {
 public:
  static void Describe(Type<UIHighlightWidget>& type);

  float highlightThickness = 20;  // of the soft edge
  float padding = 0;              // around a round hole
  UIHighlightStyle highlightStyle = UIHighlightStyle::Circle;
  Ref<UIButton> highlightButton;               // over the hole
  Ref<HoldButtonElement> highlightHoldButton;  // beside it, if the player must hold the target

  void Fill(Geometry& geometry) override;

 private:
  void FillSquare(Geometry& geometry);
  void FillRound(Geometry& geometry, Vec2 radii);
};
