#pragma once

#include "game/data/config/IntRGBColor.h"

// A color with a name. With a gradient, it fades into the second color.
struct ColorConfig {
  std::string Name, NameLower;
  bool Gradient = false;
  Color MainColor{0, 0, 0, 1}, SubColor{0, 0, 0, 1};

  void Parse(const Json::Value& value);
  Json::Value ToJson() const;
};

template <>
struct Json::FieldOf<ColorConfig> : PlainField<ColorConfig> {
  static void Read(ColorConfig& config, const Value& value, Reading& reading);
  static Value Write(const ColorConfig& config) { return config.ToJson(); }
};
