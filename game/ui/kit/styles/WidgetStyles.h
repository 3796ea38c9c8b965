#pragma once

#include "game/ui/kit/styles/UIStyle.h"

// A style for each kind of widget. Each copies what its flags say, and then what its base class copies. If
// the styled object lacks a component for that, it gets one.

class WidgetStyle : public UIToolkitStyle {
 public:
  static void Describe(Type<WidgetStyle>& type);
  void ApplyStyle(Object& styler, StyleChildren& createdChildList) const override;

  bool width = false, height = false, autoAdjustCollider = false, depth = true, pivot = true;
};

class SpriteStyle : public WidgetStyle {
 public:
  static void Describe(Type<SpriteStyle>& type);
  void ApplyStyle(Object& styler, StyleChildren& createdChildList) const override;

  bool color = true, sprite = true, type = true;
};

class ButtonStyle final : public SpriteStyle {
 public:
  static void Describe(Type<ButtonStyle>& type);
  void ApplyStyle(Object& styler, StyleChildren& createdChildList) const override;

  bool sprites = true, boxcollider = true, boxcolliderSize = true, sound = true;
};

class LabelStyle final : public WidgetStyle {
 public:
  static void Describe(Type<LabelStyle>& type);
  void ApplyStyle(Object& styler, StyleChildren& createdChildList) const override;

  bool font = true, fontSize = true, alignment = false, overFlow = true, color = true, gradient = false;
  bool effect = false, defaultText = true, keepCrisp = true, localize = true;
};

class InputStyle final : public WidgetStyle {
 public:
  static void Describe(Type<InputStyle>& type);
  void ApplyStyle(Object& styler, StyleChildren& createdChildList) const override;

  bool sprite = true, color = true, boxcollider = true, boxcolliderSize = true;
};

class ProgressBarStyle final : public UIToolkitStyle {
 public:
  static void Describe(Type<ProgressBarStyle>& type);
  void ApplyStyle(Object& styler, StyleChildren& createdChildList) const override;

  bool sprite = true, boxcollider = true, boxcolliderSize = true;
};
