#pragma once

#include "engine/toolkit/Widget.h"

// A backdrop without a texture: one color, a glow that rises from below, and shade at the sides and the top.
class UIGradientWidget final : public Widget {
 public:
  static void Describe(Type<UIGradientWidget>& type);

  UIGradientWidget();

  Color backgroundColor, radialCenterColor, radialExternalColor;
  Color centerColor, edgeColor;  // of the shade

  void Fill(Geometry& geometry) override;

 private:
  void FillGlow(Geometry& geometry) const;
  void FillShade(Geometry& geometry) const;
  Color32 Tinted(const Color& color) const;
};
