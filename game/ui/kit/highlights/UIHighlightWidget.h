#pragma once

#include "engine/toolkit/Widget.h"

class HoldButtonElement;
class UIButton;

JSON_ENUM(UIHighlightStyle, Square, Circle, Oval);

// One color all over the screen, with a soft-edged hole where the widget is.
class UIHighlightWidget final : public Widget {
 public:
  static void Describe(Type<UIHighlightWidget>& type);

  float highlightThickness = 20;  // of the soft edge
  float padding = 0;              // around a round hole
  UIHighlightStyle highlightStyle = UIHighlightStyle::Circle;
  Ref<UIButton> highlightButton;               // over the hole
  Ref<HoldButtonElement> highlightHoldButton;  // beside it, where the target is to be held

  void Fill(Geometry& geometry) override;

 private:
  void FillSquare(Geometry& geometry);
  void FillRound(Geometry& geometry, Vec2 radii);
};
