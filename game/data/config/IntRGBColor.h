#pragma once

#include "engine/base/Math.h"

// A color written as bytes: {"R": 255, "G": 128, "B": 0}, with "A" if it is not opaque.
struct IntRGBColor : Color {
  constexpr IntRGBColor() : Color{0, 0, 0, 1} {}
  constexpr IntRGBColor(int32_t red, int32_t green, int32_t blue, int32_t alpha)
      : Color{Convert(red), Convert(green), Convert(blue), Convert(alpha)} {}

  static constexpr float Convert(int32_t channel) { return static_cast<float>(channel) / 255; }

  void SetA(int32_t channel) { a = Convert(channel); }

  // Red, green and blue may also be strings. Without an integer as alpha, the color is opaque.
  static IntRGBColor JsonToIntRGBColor(const Json::Value& value);
  static Json::Value IntRGBColorToJson(const IntRGBColor& color);  // without the alpha

  // --- used only by tests so far
  void Set(int32_t red, int32_t green, int32_t blue, int32_t alpha) { *this = {red, green, blue, alpha}; }
  void Set(float red, float green, float blue, float alpha) {
    static_cast<Color&>(*this) = {red, green, blue, alpha};
  }
  void SetR(int32_t channel) { r = Convert(channel); }
  void SetG(int32_t channel) { g = Convert(channel); }
  void SetB(int32_t channel) { b = Convert(channel); }
};

template <>
struct Json::FieldOf<IntRGBColor> : PlainField<IntRGBColor> {
  static void Read(IntRGBColor& color, const Value& value, Reading& reading);
  static Value Write(const IntRGBColor& color) { return IntRGBColor::IntRGBColorToJson(color); }
};
